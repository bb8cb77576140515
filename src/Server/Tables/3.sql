-- When the second player came, and who won as the referee saw it.
ALTER TABLE match ADD COLUMN begun INTEGER;
ALTER TABLE match ADD COLUMN seen INTEGER;
UPDATE match SET begun = started WHERE ended IS NULL;
-- Matches in which both say that they have won.
CREATE INDEX matchDisputedFirst ON match (first) WHERE firstSays <> secondSays;
CREATE INDEX matchDisputedSecond ON match (second) WHERE firstSays <> secondSays;
-- What all see of matches: those that moved ratings.
CREATE INDEX matchRated ON match (ended) WHERE loserChange < 0;

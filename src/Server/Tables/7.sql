-- addition
-- Matches that nobody has won are forgotten.
CREATE INDEX IF NOT EXISTS matchForgotten ON match (ended) WHERE winner IS NULL;
-- For a while this was a step of its own. Servers of that time take it again.
DROP INDEX IF EXISTS matchUnwon;
CREATE INDEX IF NOT EXISTS matchDisputedFirst ON match (first) WHERE firstSays <> secondSays;
CREATE INDEX IF NOT EXISTS matchDisputedSecond ON match (second) WHERE firstSays <> secondSays;

-- Matches that nobody has won are forgotten.
CREATE INDEX matchUnwon ON match (ended) WHERE winner IS NULL;
DROP INDEX matchDisputedFirst;
DROP INDEX matchDisputedSecond;

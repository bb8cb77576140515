-- addition
-- Matches that somebody plays.
CREATE INDEX IF NOT EXISTS matchOpenFirst ON match (first) WHERE ended IS NULL;
CREATE INDEX IF NOT EXISTS matchOpenSecond ON match (second) WHERE ended IS NULL;

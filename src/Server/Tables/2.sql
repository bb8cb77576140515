-- The record is the largest part of an account, and few requests need it.
CREATE TABLE record (uid INTEGER PRIMARY KEY REFERENCES account ON DELETE CASCADE, text TEXT NOT NULL);
INSERT INTO record SELECT uid, record FROM account WHERE record <> '';
ALTER TABLE account DROP COLUMN record;
-- First answers to purchases, for a client that never got its own and asks again.
CREATE TABLE purchase (
    uid INTEGER REFERENCES account ON DELETE CASCADE, number TEXT, made INTEGER NOT NULL, answer TEXT NOT NULL,
    PRIMARY KEY (uid, number)) WITHOUT ROWID;
CREATE INDEX purchaseByTime ON purchase (made);
CREATE INDEX sessionByTime ON session (used);
-- When the first of the two reported the result.
ALTER TABLE match ADD COLUMN said INTEGER;
CREATE INDEX matchOpen ON match (started) WHERE ended IS NULL;
CREATE INDEX matchWaiting ON match (first) WHERE second IS NULL;
CREATE INDEX matchByWinner ON match (winner, ended);
CREATE INDEX matchByLoser ON match (loser, ended);
DROP INDEX accountByElo;
CREATE INDEX accountRated ON account (elo DESC, uid) WHERE wins + losses > 0 AND NOT flagged;
CREATE INDEX fighterEloByName ON fighterElo (name, elo DESC);
-- Written whenever somebody asks whether the server is well.
CREATE TABLE pulse (at INTEGER NOT NULL);
INSERT INTO pulse VALUES (0);

-- addition
-- How many players have a rating: a rank is a sum, and no players have to be counted. Triggers keep it up to date, also under older servers.
CREATE TABLE IF NOT EXISTS ladder (elo INTEGER PRIMARY KEY, players INTEGER NOT NULL);
UPDATE ladder SET players = 0;                              -- not deleted: after a restart the database must equal its last copy
INSERT INTO ladder SELECT elo, COUNT(*) FROM account WHERE wins + losses > 0 AND NOT flagged GROUP BY elo
    ON CONFLICT DO UPDATE SET players = excluded.players;
CREATE TRIGGER IF NOT EXISTS ladderUp AFTER UPDATE ON account WHEN new.wins + new.losses > 0 AND NOT new.flagged BEGIN
    INSERT INTO ladder VALUES (new.elo, 1) ON CONFLICT DO UPDATE SET players = players + 1; END;
CREATE TRIGGER IF NOT EXISTS ladderDown AFTER UPDATE ON account WHEN old.wins + old.losses > 0 AND NOT old.flagged BEGIN
    UPDATE ladder SET players = players - 1 WHERE elo = old.elo; END;
CREATE TRIGGER IF NOT EXISTS ladderLeft AFTER DELETE ON account WHEN old.wins + old.losses > 0 AND NOT old.flagged BEGIN
    UPDATE ladder SET players = players - 1 WHERE elo = old.elo; END;
-- What players press was counted here for ever; now it is in event, by day.
DELETE FROM click;

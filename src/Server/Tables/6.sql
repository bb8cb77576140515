-- Arcade runs that were ever paid, and coins of the record that aren't believed yet.
ALTER TABLE account ADD COLUMN runs INTEGER NOT NULL DEFAULT 0;
ALTER TABLE account ADD COLUMN coinsDoubted INTEGER NOT NULL DEFAULT 0;

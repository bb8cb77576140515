-- Whether somebody has a name already.
CREATE INDEX accountByName ON account (name);

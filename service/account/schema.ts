/**
 * People, their families and what they sign in with. Tokens, passwords and one-time codes are kept
 * as hashes only.
 */
export const ACCOUNT_SCHEMA = `
CREATE TABLE IF NOT EXISTS users (
  id TEXT PRIMARY KEY,
  phone TEXT UNIQUE,
  email TEXT UNIQUE,
  password TEXT,
  display_name TEXT NOT NULL DEFAULT '',
  avatar_url TEXT,
  name_public INTEGER NOT NULL DEFAULT 0,
  child_id TEXT,
  family_id TEXT,
  agreement_version TEXT,
  created_at INTEGER NOT NULL,
  deactivated_at INTEGER
);
CREATE INDEX IF NOT EXISTS users_child ON users (child_id) WHERE child_id IS NOT NULL;
CREATE TABLE IF NOT EXISTS sessions (
  id TEXT PRIMARY KEY,
  token TEXT NOT NULL UNIQUE,
  user_id TEXT NOT NULL REFERENCES users(id),
  family_id TEXT NOT NULL,
  device TEXT NOT NULL,
  platform TEXT NOT NULL,
  app_version TEXT NOT NULL,
  ip TEXT NOT NULL,
  opened_ip TEXT,
  created_at INTEGER NOT NULL,
  last_seen_at INTEGER NOT NULL,
  confirmed_at INTEGER,
  moved_at INTEGER,
  revoked_at INTEGER,
  worded_lang TEXT NOT NULL DEFAULT '',
  worded_rev INTEGER NOT NULL DEFAULT 0
);
CREATE INDEX IF NOT EXISTS sessions_user ON sessions (user_id);
CREATE TABLE IF NOT EXISTS earlier_tokens (
  token TEXT PRIMARY KEY,
  session_id TEXT NOT NULL,
  family_id TEXT NOT NULL
) WITHOUT ROWID;
CREATE INDEX IF NOT EXISTS earlier_tokens_session ON earlier_tokens (session_id);
DROP TABLE IF EXISTS codes;
CREATE TABLE IF NOT EXISTS families (
  id TEXT PRIMARY KEY,
  name TEXT NOT NULL,
  invite_code TEXT NOT NULL UNIQUE,
  require_approval INTEGER NOT NULL DEFAULT 1,
  merged_into TEXT,
  empty_days INTEGER NOT NULL DEFAULT 0,
  created_at INTEGER NOT NULL
);
CREATE TABLE IF NOT EXISTS members (
  family_id TEXT NOT NULL REFERENCES families(id),
  user_id TEXT NOT NULL REFERENCES users(id),
  role TEXT NOT NULL,
  relation TEXT NOT NULL DEFAULT '',
  status TEXT NOT NULL,
  perms TEXT NOT NULL DEFAULT '{}',
  joined_at INTEGER NOT NULL,
  PRIMARY KEY (family_id, user_id)
);
CREATE INDEX IF NOT EXISTS members_user ON members (user_id);
CREATE TABLE IF NOT EXISTS invites (
  id TEXT PRIMARY KEY,
  family_id TEXT NOT NULL REFERENCES families(id),
  user_id TEXT NOT NULL REFERENCES users(id),
  UNIQUE (family_id, user_id)
);
CREATE INDEX IF NOT EXISTS invites_user ON invites (user_id);
CREATE TABLE IF NOT EXISTS merges (
  id TEXT PRIMARY KEY,
  from_id TEXT NOT NULL REFERENCES families(id),
  to_id TEXT NOT NULL REFERENCES families(id),
  primary_id TEXT NOT NULL,
  answer TEXT
);
CREATE INDEX IF NOT EXISTS merges_answer ON merges (answer);

CREATE TABLE IF NOT EXISTS child_settings (
  family_id TEXT NOT NULL,
  child_id TEXT NOT NULL,
  perms TEXT NOT NULL DEFAULT '{}',
  consent TEXT,
  PRIMARY KEY (family_id, child_id)
) WITHOUT ROWID;
CREATE TABLE IF NOT EXISTS child_aliases (
  family_id TEXT NOT NULL,
  id TEXT NOT NULL,
  became TEXT NOT NULL,
  PRIMARY KEY (family_id, id)
) WITHOUT ROWID;
CREATE TABLE IF NOT EXISTS pair_codes (
  code TEXT PRIMARY KEY,
  family_id TEXT NOT NULL,
  child_id TEXT NOT NULL,
  expires_at INTEGER NOT NULL
);
CREATE TABLE IF NOT EXISTS consents (
  family_id TEXT NOT NULL,
  version TEXT NOT NULL,
  user_id TEXT NOT NULL,
  at INTEGER NOT NULL,
  PRIMARY KEY (family_id, version)
);
`;

import { submitChildProfileConsent } from '@/api/family';
import { isGuestNow } from '@/api/guest';
import { parseJson } from '@/lib/json';
import { countChildren } from '@/store/children';
import { getDb, type Sql } from '@/store/db';
import { kvGet, kvSet } from '@/store/kv';

/** The date of the text that a parent agrees to before the family's first child gets a profile. */
export const CHILD_PROFILE_CONSENT_VERSION = '2026-11-05';

const KEY = 'child_profile_consent';

interface Consent {
  version: string;
  /** The service has confirmed it. */
  uploaded: boolean;
}

/** The stored consents, by family id. */
async function readConsents(tx?: Sql): Promise<Record<string, Consent | undefined>> {
  const stored = parseJson(await kvGet(KEY, tx));
  return typeof stored === 'object' && stored !== null && !Array.isArray(stored)
    ? (stored as Record<string, Consent>)
    : {};
}

const activeFamily = async () => (await kvGet('active_family_id')) || null;

/**
 * Changes one family's consent. The others are read and written back in the same transaction, so
 * that no change of theirs is lost.
 */
async function changeConsent(
  familyId: string,
  change: (consent: Consent | undefined) => Consent | undefined,
): Promise<void> {
  const db = await getDb();
  await db.withTransaction(async (tx) => {
    const all = await readConsents(tx);
    const changed = change(all[familyId]);
    if (changed) await kvSet(KEY, JSON.stringify({ ...all, [familyId]: changed }), tx);
  });
}

export async function needsChildProfileConsent(): Promise<boolean> {
  if (isGuestNow() || (await countChildren().catch(() => 0)) > 0) return false;
  const familyId = await activeFamily();
  if (!familyId) return true;
  return (await readConsents())[familyId]?.version !== CHILD_PROFILE_CONSENT_VERSION;
}

export async function acceptChildProfileConsent(): Promise<void> {
  const familyId = await activeFamily();
  if (!familyId) return;
  const version = CHILD_PROFILE_CONSENT_VERSION;
  await changeConsent(familyId, () => ({ version, uploaded: false }));
  await flushChildProfileConsent().catch(() => undefined);
}

/** Sends a consent that the service has not confirmed yet; every sync tries again. */
export async function flushChildProfileConsent(): Promise<void> {
  const familyId = isGuestNow() ? null : await activeFamily();
  const consent = familyId ? (await readConsents())[familyId] : undefined;
  if (!familyId || !consent || consent.uploaded) return;
  await submitChildProfileConsent(consent.version);
  await changeConsent(familyId, (now) => now && { ...now, uploaded: true });
}

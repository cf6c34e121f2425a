/*
 * A family's report about a set is stored with its evidence and decided later, in up to two timed
 * attempts. It starts as `judging`; the first attempt makes it `applied` or `open`, and the review
 * that follows an `open` one makes it `applied` or `rejected`. While it is open, further requests
 * are merged into the same row, so the review can succeed where the first attempt failed. Each
 * report also has an entry in the contributions ledger, which is settled when the report reaches
 * its end.
 */
import { createHash } from 'node:crypto';

import { type ContributionDetail } from '@/api/wire/contributions';
import { type VolumeReport, type VolumeReportKind } from '@/api/wire/sets';

import { type Callers, type Member } from '../../core/callers';
import { type Endings, startLater } from '../../core/later';
import { readImages } from '../../core/photos';
import { missing, Refusal } from '../../core/refusal';
import { localTime, newId, type Service } from '../../core/service';
import { getBook, isInvented } from '../catalogue';
import { bookBehind } from '../find-book';
import { contribute, settleContribution } from '../ledger';
import { recognise } from '../photos/recognise';
import { REVIEW_MS } from '../reports/review';
import { lackingVolumes, setEntryOf } from '../photos/set-entries';
import { theBook } from '../shelf';
import { listVolumes } from './list-volumes';

const JUDGING_MS = 20_000;
/**
 * This limit is for a single request; the one below is for a report with all its merged requests.
 */
const MOST_PHOTOS = 4;
/** The most photos that a report may have, with those that were added later. */
const MOST_EVIDENCE = 12;
const KINDS: VolumeReportKind[] = ['missing', 'extra', 'wrong_name', 'not_set', 'other'];

/** `sent` holds a hash of each request: one that arrives twice counts once. */
export const VOLUME_REPORTS_SCHEMA = `
CREATE TABLE IF NOT EXISTS volume_reports (
  id TEXT PRIMARY KEY,
  family_id TEXT NOT NULL,
  user_id TEXT NOT NULL,
  book_id TEXT NOT NULL,
  kind TEXT NOT NULL,
  note TEXT,
  photos INTEGER NOT NULL,
  seen TEXT,
  sent TEXT NOT NULL,
  status TEXT NOT NULL,
  applied TEXT,
  created_at TEXT NOT NULL
);
CREATE INDEX IF NOT EXISTS volume_reports_book ON volume_reports (book_id, family_id);
`;

/**
 * `photos` is only a count, as the images themselves are not kept in this table. `applied` holds
 * JSON with the numbers of added and queued volumes, and is null until then.
 */
type Row = {
  id: string;
  family_id: string;
  user_id: string;
  book_id: string;
  kind: VolumeReportKind;
  note: string | null;
  photos: number;
  /** The catalogue's entry that a photo shows. */
  seen: string | null;
  /**
   * A JSON array of hashes in order of arrival. The first belongs to the request that created the
   * report, which is how a repeat of a merged request is told apart.
   */
  sent: string;
  status: 'judging' | 'applied' | 'open' | 'rejected';
  applied: string | null;
};

/**
 * The family is not part of the lookup, so the route that takes a report's id from a request
 * compares `family_id` itself.
 */
const byId = ({ db }: Service, id: string) =>
  db.get<Row>('SELECT * FROM volume_reports WHERE id = ?', id);

const wireReport = ({ id, status, kind, note, applied }: Row): VolumeReport => ({
  id,
  status,
  kind,
  note,
  applied: applied ? JSON.parse(applied) : null,
});

export function volumeReportItem(
  service: Service,
  id: string,
): ContributionDetail['volume_report'] {
  const report = byId(service, id);
  return report ? { status: report.status, kind: report.kind, note: report.note } : null;
}

/** Adds the volumes that the set lacks, if the service knows them by its title or the photos; false if none. */
function apply(service: Service, report: Row): boolean {
  const { db } = service;
  const { user_id: userId, family_id: familyId } = report;
  // The set is looked up afresh at each attempt, since it may have changed while the report
  // waited.
  const set = getBook(db, bookBehind(service, familyId, report.book_id));
  // Only `missing` can be settled by adding volumes. Reports of another kind pass through `open`
  // and end as `rejected`.
  if (report.kind !== 'missing' || set?.kind !== 'set' || isInvented(set)) return false;
  const entry = setEntryOf(service, set, report.seen);
  // Computed now and not when the report was sent, so volumes listed in the meantime are not added
  // again.
  const lacking = lackingVolumes(service, familyId, set, entry);
  if (lacking.length === 0) return false;
  const who = { userId, familyId, childId: null };
  const { added, queued } = listVolumes(service, who, set, lacking);
  db.run(
    `UPDATE volume_reports SET status = 'applied', applied = ? WHERE id = ?`,
    JSON.stringify({ added, queued }),
    report.id,
  );
  settleContribution(service, 'volume_report', report.id, 'effective');
  return true;
}

/**
 * This leaves the ledger alone; whoever sets a final status must settle the contribution too.
 */
const setStatus = ({ db }: Service, id: string, status: Row['status']) =>
  db.run('UPDATE volume_reports SET status = ? WHERE id = ?', status, id);

/**
 * The keys must match the names given to `startLater`. The review's delay begins when the first
 * attempt has failed, and evidence that is merged later does not prolong it.
 */
export const VOLUME_REPORT_ENDINGS: Endings = {
  'volume-report': (service, id) => {
    if (apply(service, byId(service, id)!)) return;
    setStatus(service, id, 'open');
    startLater(service, 'volume-report-review', id, REVIEW_MS);
  },
  'volume-report-review': (service, id) => {
    if (apply(service, byId(service, id)!)) return;
    setStatus(service, id, 'rejected');
    settleContribution(service, 'volume_report', id, 'rejected', 'dismissed');
  },
};

/** Families say which volumes of a set the catalogue has wrong. */
export function volumeReportRoutes({ adult }: Callers, service: Service): void {
  const { db } = service;

  const reportsOf = ({ familyId }: Member, bookId: string) =>
    db.all<Row>(
      'SELECT * FROM volume_reports WHERE family_id = ? AND book_id = ? ORDER BY rowid DESC',
      familyId,
      bookId,
    );
  const waiting = ({ status }: Row) => status === 'judging' || status === 'open';

  adult.upload<VolumeReport>('/books/:id/volume-report', async ({ who, param, body }) => {
    const set = theBook(service, who, param('id'));
    if (set.kind !== 'set') throw new Refusal(409, 'volume_report_not_set');
    const kind = KINDS.find((one) => one === body.text('kind', 20));
    if (!kind) throw new Refusal(400, 'report_kind_invalid');
    const note = body.textOrNull('note', 500);
    const images = body.texts('images_base64').length > 0 ? await readImages(who, body) : [];
    if (images.length > MOST_PHOTOS) {
      throw new Refusal(413, 'too_many_photos', { max: MOST_PHOTOS });
    }
    if (images.length === 0 && !note) throw new Refusal(400, 'volume_report_need_evidence');
    // Kind and note are hashed as JSON, such as `["other",null]`, so the border between them stays
    // clear. The photos follow in the order sent, so the same photos in another order count as
    // another request.
    const hash = createHash('sha256').update(JSON.stringify([kind, note]));
    images.forEach((image) => hash.update(image));
    const sha = hash.digest('hex');
    // `Promise.all` keeps the order of the photos, so the first one that shows a known entry
    // decides. If one recognition fails, the request fails before anything is stored.
    const shown = await Promise.all(images.map((image) => recognise(service, image)));
    const seen = shown.find(({ entry }) => entry)?.entry?.key ?? null;

    // From here on nothing is awaited, so no other request can slip in between the search for
    // earlier reports and the write. An `await` below would let two equal requests both create a
    // report.
    const reports = reportsOf(who, set.id);
    // A report that was turned down may be sent again.
    const same = reports.find(
      ({ sent, status }) => status !== 'rejected' && JSON.parse(sent).includes(sha),
    );
    // A repeated request that was added to an earlier report gets the same answer again: `merged`.
    if (same) return { ...wireReport(same), ...(JSON.parse(same.sent)[0] !== sha && MERGED) };
    // A new row is added only when none is waiting, so a family has at most one waiting report for
    // a book.
    const open = reports.find(waiting);
    if (open?.status === 'judging') throw new Refusal(409, 'volume_report_busy');
    if (open) {
      // With 10 photos stored, 2 more are accepted and 3 are refused; a refusal leaves the report
      // as it was.
      if (open.photos + images.length > MOST_EVIDENCE) throw new Refusal(409, 'volume_report_full');
      db.run(
        'UPDATE volume_reports SET note = ?, photos = ?, seen = ?, sent = ? WHERE id = ?',
        [open.note, note].filter(Boolean).join('\n') || null,
        open.photos + images.length,
        seen ?? open.seen,
        JSON.stringify([...JSON.parse(open.sent), sha]),
        open.id,
      );
      // The row is read again so that the answer has the joined note. The stored status remains
      // `open`, as `merged` exists only in answers.
      return { ...wireReport(byId(service, open.id)!), ...MERGED };
    }
    const id = newId(service);
    db.run(
      `INSERT INTO volume_reports
         (id, family_id, user_id, book_id, kind, note, photos, seen, sent, status, applied,
          created_at)
         VALUES (?, ?, ?, ?, ?, ?, ?, ?, ?, 'judging', NULL, ?)`,
      id,
      who.familyId,
      who.userId,
      set.id,
      kind,
      note,
      images.length,
      seen,
      JSON.stringify([sha]),
      localTime(service.now()),
    );
    startLater(service, 'volume-report', id, JUDGING_MS);
    // `about` carries the report's id, by which the contribution is found again when it is
    // settled.
    const given = { bookId: set.id, about: id, status: 'pending' } as const;
    contribute(service, who, 'volume_report', given);
    return wireReport(byId(service, id)!);
  });

  adult.get<VolumeReport>('/books/volume-report/:id', ({ who, param }) => {
    const report = byId(service, param('id'));
    // An unknown id gives undefined, which differs from the family's id too, so both cases get the
    // same answer.
    if (report?.family_id !== who.familyId) throw missing('job_not_found');
    return wireReport(report);
  });

  adult.get<{ report: VolumeReport | null }>('/books/:id/volume-report', ({ who, param }) => {
    const { id } = theBook(service, who, param('id'));
    const report = reportsOf(who, id).find(waiting);
    return { report: report ? wireReport(report) : null };
  });
}

const MERGED = { status: 'merged' } as const;

/*
 * Keeps photographed pages on the phone as a JSON list of strings and reads them back one book at
 * a time. Text that isn't valid JSON, or an empty list, is passed over both in reading and in
 * counting, so such a row looks like no draft. Rows leave by book or by age.
 */
import { localDateTime } from '@/lib/day';
import { parseJson } from '@/lib/json';

import { getDb } from './db';

/**
 * Photographed pages of a book that the service has yet to accept. The bytes are kept as they were
 * sent, because the service recognises a batch by them if it arrives a second time.
 */
export interface PageEvidenceDraft {
  bookId: string;
  title: string;
  images: string[];
  created_at: string;
}

type NewDraft = { bookId: string; title?: string; images: string[] };

export async function savePageEvidenceDraft({
  bookId,
  title = '',
  images,
}: NewDraft): Promise<void> {
  const db = await getDb();
  await db.run(
    `INSERT OR REPLACE INTO page_evidence_drafts (book_id, title, images, created_at)
     VALUES (?, ?, ?, ?)`,
    [bookId, title, JSON.stringify(images), localDateTime()],
  );
}

const isText = (value: unknown) => typeof value === 'string';

export async function getPageEvidenceDraft(bookId: string): Promise<PageEvidenceDraft | null> {
  const db = await getDb();
  const row = await db.getFirst<{ title: string; images: string; created_at: string }>(
    `SELECT title, images, created_at FROM page_evidence_drafts WHERE book_id = ?`,
    [bookId],
  );
  const images = parseJson(row?.images);
  // One entry that isn't a string rejects the whole list, so a caller gets the complete batch or
  // null, never a part of it.
  if (!row || !Array.isArray(images) || images.length === 0 || !images.every(isText)) return null;
  return { ...row, bookId, images };
}

/** How many pages wait for each book. */
export async function listPageEvidenceDraftCounts(): Promise<Map<string, number>> {
  const db = await getDb();
  // The CASE keeps json_array_length away from malformed text, on which it would raise an error
  // and fail the count for every book.
  const rows = await db.getAll<{ book_id: string; count: number }>(
    `SELECT book_id, json_array_length(images) AS count FROM page_evidence_drafts
     WHERE CASE WHEN json_valid(images) THEN json_array_length(images) END > 0`,
  );
  return new Map(rows.map((row) => [row.book_id, row.count]));
}

export async function deletePageEvidenceDraft(bookId: string): Promise<void> {
  const db = await getDb();
  await db.run(`DELETE FROM page_evidence_drafts WHERE book_id = ?`, [bookId]);
}

export async function prunePageEvidenceDrafts(days = 14): Promise<void> {
  const db = await getDb();
  // The cutoff starts from the local clock that also stamps the rows. SQLite's own 'now' is in UTC
  // and would shift it.
  await db.run(`DELETE FROM page_evidence_drafts WHERE created_at < datetime(?, ?)`, [
    localDateTime(),
    `-${Math.round(days)} days`,
  ]);
}

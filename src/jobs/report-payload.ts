import { type FeedbackRef } from '@/api/contributions';

/** About the app, or about an official book list. */
export interface FeedbackPayload {
  kind: 'feedback';
  body: string;
  /** Pictures as base64, here and below. */
  photos: string[];
  ref?: (FeedbackRef & { title: string }) | null;
}

/** Something is wrong with what the catalogue says about a book. */
export interface BookReport {
  kind: 'report';
  reason: string;
  note: string;
  proposal?: { title: string; author: string | null } | null;
  contentNote?: {
    tag: string;
    how?: string | null;
    scope?: string | null;
    where?: string | null;
    photoBase64?: string | null;
  } | null;
}

/** What the catalogue should say instead. */
export interface BookCorrection {
  kind: 'proposal';
  /** The right values, by the names of their fields. */
  values: Record<string, string>;
  /** Fields that are to be read from the photos. */
  readFields?: string[];
  note: string;
  /** The copyright page. */
  photos: string[];
  readAll?: boolean;
}

export type ReportPayload = FeedbackPayload | BookReport | BookCorrection;

/** Earlier versions kept one corrected field, and one photo. */
interface StoredCorrection extends Partial<BookCorrection> {
  field?: string;
  value?: string;
  evidenceBase64?: string;
}

export function readPayload(stored: unknown): ReportPayload {
  const { kind } = stored as ReportPayload;
  if (kind === 'feedback' || kind === 'report') return stored as ReportPayload;
  const { field, value, evidenceBase64, ...correction } = stored as StoredCorrection;
  return {
    ...correction,
    kind: 'proposal',
    note: correction.note ?? '',
    values: correction.values ?? (field && value ? { [field]: value } : {}),
    photos: correction.photos ?? (evidenceBase64 ? [evidenceBase64] : []),
  };
}

/** The user's own words, by which they recognise the report. */
export function saidIn(payload: ReportPayload): string | null {
  if (payload.kind === 'feedback') return payload.body || payload.ref?.title || null;
  const values = payload.kind === 'proposal' ? Object.values(payload.values).join(' · ') : '';
  return payload.note || values || null;
}

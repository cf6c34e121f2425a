import { type AccessRecord } from '@/api/access';
import { rememberNamingPhoto } from '@/jobs/naming-photos';
import { nameSearchRoute } from '@/jobs/name-scanned-book';
import { type LookupDraft, type ScanDraft } from '@/jobs/scan-drafts';
import { type UiStrings } from '@/strings';

import { mayCapture } from '../guest/capture-rules';

type Access = Pick<AccessRecord, 'isChild' | 'perms'>;

/**
 * The route that opens the scanner again for a draft's book. The book that is found this time can
 * settle the draft, unless the draft's kind is `lookup`. On a child's own device, the scanner only
 * does what the child may.
 */
export function scanAgainRoute(draft: ScanDraft, access: Access): string {
  const meant = draft.intent === 'checkin' ? 'checkin' : 'inventory';
  const mode = draft.kind !== 'lookup' && mayCapture(access, { mode: meant }) ? meant : 'read';
  const params: Record<string, string> = { mode };
  if (draft.kind === 'pick') {
    params.pick = draft.isbn ?? '';
    params.pickDraft = draft.id;
  }
  if (draft.kind === 'name') params.retire = draft.bookId;
  if (draft.kind === 'name' || draft.kind === 'shelf') params.replaceDraft = draft.id;
  const query = Object.entries(params).map(
    ([name, value]) => `${name}=${encodeURIComponent(value)}`,
  );
  return `/scan?${query.join('&')}`;
}

/**
 * The user has refused the book that a photo led to. If the photo was taken to find the book of a
 * barcode, returns that barcode, which still needs its book.
 */
export const codeToName = (draft: ScanDraft): string | null =>
  draft.kind !== 'lookup' || draft.notThis
    ? null
    : draft.scanIsbn || (draft.viaMatch ? draft.isbn : null);

/** The placeholder for the draft's barcode, or null if the draft has none. */
export function scannedBook(draft: ScanDraft): string | null {
  if (draft.kind === 'name') return draft.isbn ? draft.bookId : null;
  return draft.kind === 'shelf' ? (draft.placeholderId ?? null) : null;
}

/** Where the user searches for the book behind the barcode. The draft's photo is shown there. */
export function namingRoute(draft: ScanDraft, scanIsbn: string): string {
  const { viaMatch, extracted } = draft as LookupDraft;
  rememberNamingPhoto(scanIsbn, { jobId: viaMatch ? null : draft.bookId, uri: draft.photoUri });
  return nameSearchRoute({ scanIsbn, q: extracted });
}

/** Where the title is from, and the book's set and author. */
export function draftMeta(draft: ScanDraft, t: UiStrings['capsule']): string {
  const source = draft.kind === 'name' ? draft.source : undefined;
  return [
    source === 'ai-lookup' && t.draftAiSource,
    source === 'pages' && t.draftPagesSource,
    draft.kind === 'lookup' && t.draftLookupTag,
    draft.kind === 'pick' && t.draftPickTag,
    draft.kind === 'shelf' && draft.setTitle,
    draft.author,
  ]
    .filter(Boolean)
    .join(' · ');
}

/** What the copyright page said, and what it left open. */
export function draftPubLine(draft: ScanDraft, t: UiStrings): string {
  if (draft.kind !== 'name' || draft.source !== 'pages' || !draft.pubInfo) return '';
  const { pages, price, pubdate, producer, translator } = draft.pubInfo;
  const { capsule, common } = t;
  const { fields } = t.reportModal;
  const said = [
    pages && capsule.draftPubPages(Number(pages)),
    price,
    pubdate,
    producer && capsule.draftPubProducer(producer),
    translator && capsule.draftPubTranslator(translator),
  ].filter(Boolean);
  const open = [
    !pages && fields.pages,
    !price && fields.price,
    !pubdate && fields.pubdate,
    !producer && fields.producer,
    !translator && fields.translator,
  ].filter(Boolean);
  if (open.length > 0) said.push(capsule.draftPubMissing(open.join(common.listSep)));
  return said.join(' · ');
}

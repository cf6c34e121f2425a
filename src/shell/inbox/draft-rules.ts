import { type AccessRecord } from '@/api/access';
import { rememberNamingPhoto } from '@/jobs/naming-photos';
import { nameSearchRoute } from '@/jobs/name-scanned-book';
import { type LookupDraft, type ScanDraft } from '@/jobs/scan-drafts';
import { type UiStrings } from '@/strings';

import { mayCapture } from '../guest/capture-rules';

type Access = Pick<AccessRecord, 'isChild' | 'perms'>;

/** Scans the book anew, in place of what the draft holds; a child scans only what it may. */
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

/** The barcode that was scanned for the book that turned out to be another one. */
export const codeToName = (draft: ScanDraft): string | null =>
  draft.kind !== 'lookup' || draft.notThis
    ? null
    : draft.scanIsbn || (draft.viaMatch ? draft.isbn : null);

/** The unidentified book that the scan left on the phone. */
export function scannedBook(draft: ScanDraft): string | null {
  if (draft.kind === 'name') return draft.isbn ? draft.bookId : null;
  return draft.kind === 'shelf' ? (draft.placeholderId ?? null) : null;
}

/** Where the barcode gets its book; the photo goes along. */
export function namingRoute(draft: ScanDraft, scanIsbn: string): string {
  const { viaMatch, extracted } = draft as LookupDraft;
  rememberNamingPhoto(scanIsbn, { jobId: viaMatch ? null : draft.bookId, uri: draft.photoUri });
  return nameSearchRoute({ scanIsbn, q: extracted });
}

/** Where the title came from, and of what it is a part. */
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

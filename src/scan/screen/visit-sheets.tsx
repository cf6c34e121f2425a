/*
 * Connects the sheets, prompts and editors over the camera with the functions that act on the
 * visit. The state decides what is open: a sheet shows its part of `state.sheets`, and the place
 * editor and the spots layer follow `placePhoto` and `spotLayer`. A choice calls a function that
 * changes the visit, and the new state then opens or closes what is shown. Closing has two steps,
 * the wish to close and the report that the sheet has gone.
 */
import { Limits } from '@/constants/limits';
import { useAction } from '@/lib/use-action';
import { useLoad } from '@/lib/use-load';
import { LocationEditor } from '@/places/editor/location-editor';
import { ShelfSpotsLayer } from '@/places/spots/shelf-spots-layer';
import { listRecentLocationNames } from '@/store/locations';
import { sync } from '@/sync';
import { useServiceOffers } from '@/sync/service-offers';
import { OptionSheet } from '@/ui/option-sheet';
import { PromptModal } from '@/ui/prompt-modal';
import { useStrings } from '@/ui/use-strings';

import { readUnknown, searchUnknown, shootUnknown, skipUnknown } from '../barcode/unknown-book';
import { VisitCheckin } from '../checkin/visit-checkin';
import { chooseSameIsbn, leaveSameIsbn, noneOfThese } from '../correct/same-isbn';
import { cancelTitle, namelessIsbn, submitTitle, takesIsbn } from '../correct/typed-title';
import { confirmFound, searchFoundTitle, typeFoundTitle } from '../lookup/choose-found';
import { peekMatch, pickMatchedBook, searchOnline, typeMatchTitle } from '../lookup/choose-match';
import { LocationPrompt } from '../places/location-prompt';
import { beginPlacePhoto, exitPlacePhoto, pickSpot, savePlace } from '../places/shoot-place';
import { CandidateSheet } from '../sheets/candidate-sheet';
import { CoverMatchSheet } from '../sheets/cover-match-sheet';
import { LookupCandidatesSheet } from '../sheets/lookup-candidates-sheet';
import { LookupIdentifiedSheet } from '../sheets/lookup-identified-sheet';
import { SameIsbnSheet } from '../sheets/same-isbn-sheet';
import { UnknownBookSheet } from '../sheets/unknown-book-sheet';
import { acceptCandidate, escalateMatches, pickMatch, rejectCandidate } from '../shots/confirm';
import { closeSheet, sheetGone } from '../visit/sheets';
import { type SheetName, type VisitState } from '../visit/state';
import { inVisit, type Visit } from '../visit/visit';

/**
 * The visit is what the handlers act on, while `state` is the snapshot that is drawn.
 */
interface VisitSheetsProps {
  visit: Visit;
  state: VisitState;
  /** The page is in front. */
  active: boolean;
  /**
   * Without a camera the place prompt stays shut, whatever `placePrompt` holds, and the title
   * prompt has another placeholder where an ISBN can be typed too.
   */
  hasCamera: boolean;
}

/** All that can open over the camera. */
export function VisitSheets({ visit, state, active, hasCamera }: VisitSheetsProps) {
  const { scan: t, byHand } = useStrings();
  const { sheets, access, mode, place, placePrompt } = state;
  const { evaluates } = useServiceOffers();
  const { readsPhotos } = useServiceOffers(sheets.sameIsbn);
  // `isChild` takes away the ways to type by hand: those handlers become undefined or
  // `allowManual` turns false. `canLog` is needed, along with a known book, to read an unknown
  // scan anyway.
  const { isChild, canLog } = access;
  // Falsy while no title is asked for or no ISBN belongs to it. Otherwise it stands before the
  // description: for 9780000000002 the prompt reads "ISBN 9780000000002 · " and then the usual
  // text.
  const typedIsbn = sheets.naming && namelessIsbn(state, sheets.naming);
  // The longer promise of `manualDesc` is made only if the service evaluates; otherwise the text
  // for work by hand is used.
  const titleDesc = evaluates ? t.manualDesc : byHand.titleDesc;
  // Makes the handler with which a sheet asks to be closed. Sheets whose closing means a decision,
  // such as `sameIsbn` or `unknown`, have a function of their own instead.
  const close = (name: SheetName) => () => void closeSheet(visit, name);
  // Makes the handler for `onClosed`, which tells the visit that the named sheet has gone. A new
  // sheet must pass it under its own name, or the visit hears of the wrong one.
  const gone = (name: SheetName) => () => sheetGone(visit, name);
  /** Work that begins with the user's choice goes on even after the page has closed. */
  const run = (work: Promise<unknown>) => void inVisit(visit, work);
  // The sheets stay in the tree and get null or false while shut, so each can still report its end
  // through `onClosed`. "None of these" is missing in one case alone: a child whose service does
  // not read photos. The list of lookup candidates is suspended while another page is in front,
  // and keeps its candidates meanwhile.
  return (
    <>
      <OptionSheet spec={sheets.options} onClose={close('options')} />
      <LocationPrompt
        visit={visit}
        section={hasCamera ? placePrompt : null}
        place={place}
        isChild={isChild}
      />
      <PlaceEditor visit={visit} photo={state.placePhoto} />
      <VisitCheckin visit={visit} state={state} active={active} />
      <SameIsbnSheet
        state={sheets.sameIsbn}
        onPick={(candidate) => run(chooseSameIsbn(visit, candidate))}
        onNoneOfThese={readsPhotos || !isChild ? () => run(noneOfThese(visit)) : undefined}
        onClose={() => run(leaveSameIsbn(visit))}
        onClosed={gone('sameIsbn')}
      />
      <CoverMatchSheet
        matches={sheets.matches}
        allowManual={!isChild}
        onPick={(candidate) => run(pickMatch(visit, candidate))}
        onEscalate={(typesTitle) => run(escalateMatches(visit, typesTitle))}
        onClose={close('matches')}
        onClosed={gone('matches')}
      />
      <CandidateSheet
        candidate={sheets.candidate}
        allowManual={!isChild}
        shelves={access.inventory && !visit.identifies}
        onAccept={() => run(acceptCandidate(visit))}
        onReject={(typesTitle) => run(rejectCandidate(visit, typesTitle))}
        onClose={close('candidate')}
        onClosed={gone('candidate')}
      />
      <UnknownBookSheet
        unknown={sheets.unknown}
        forChild={isChild}
        onSearchByTitle={() => run(searchUnknown(visit))}
        onShootCover={() => shootUnknown(visit)}
        onReadAnyway={canLog && sheets.unknown?.book ? () => run(readUnknown(visit)) : undefined}
        onClose={() => skipUnknown(visit)}
        onClosed={gone('unknown')}
      />
      <LookupCandidatesSheet
        lookupCands={sheets.lookupCands}
        suspended={!active}
        showLookupTag={mode !== 'read'}
        onPeek={(candidate) => run(peekMatch(visit, candidate))}
        onPick={(candidate) => run(pickMatchedBook(visit, candidate))}
        onDeep={() => run(searchOnline(visit))}
        onManual={isChild ? undefined : () => run(typeMatchTitle(visit))}
        onClose={close('lookupCands')}
        onClosed={gone('lookupCands')}
      />
      <LookupIdentifiedSheet
        found={sheets.found}
        onConfirm={() => run(confirmFound(visit))}
        onManual={isChild ? undefined : () => run(typeFoundTitle(visit))}
        onSearchTitle={isChild ? undefined : (title) => run(searchFoundTitle(visit, title))}
        onPark={close('found')}
        onClosed={gone('found')}
      />
      <PromptModal
        visible={!!sheets.naming}
        title={t.manualTitle}
        description={typedIsbn ? `ISBN ${typedIsbn} · ${titleDesc}` : titleDesc}
        placeholder={
          !hasCamera && sheets.naming && takesIsbn(visit, sheets.naming) ? t.typeBookPh : t.manualPh
        }
        initialValue={sheets.naming?.mistyped?.title}
        maxLength={Limits.bookTitle}
        onSubmit={(text) => run(submitTitle(visit, text))}
        onCancel={() => run(cancelTitle(visit))}
        onClosed={gone('naming')}
      />
      <PlaceSpots visit={visit} state={state} />
    </>
  );
}

/**
 * Asks for the details of a place once its photo is taken; the editor is open as long as `photo`
 * is not null. Taking the photo again just clears it, which shuts the editor, whereas cancelling
 * goes through `exitPlacePhoto`.
 */
function PlaceEditor({ visit, photo }: { visit: Visit; photo: string | null }) {
  const { scan: t } = useStrings();
  // The empty list stands in until the names are loaded, so the editor can open at once.
  const { data: recentNames = [] } = useLoad(listRecentLocationNames, photo ?? '');
  // The draft has the type of the second parameter of `savePlace`, so the two cannot drift apart.
  // `save.busy` tells the editor that a save is running.
  const save = useAction((_, ...[draft]: [Parameters<typeof savePlace>[1]]) =>
    savePlace(visit, draft),
  );
  return (
    <LocationEditor
      visible={photo !== null}
      photoUri={photo}
      saveLabel={t.locSaveLabel}
      recentNames={recentNames}
      busy={save.busy}
      onSave={save.run}
      onRetake={() => visit.put({ placePhoto: null })}
      onCancel={() => exitPlacePhoto(visit)}
    />
  );
}

/**
 * Lets the user pick a spot on a photo of the shelf. A child can pick, but neither edit spots nor
 * add a photo.
 */
function PlaceSpots({ visit, state }: Pick<VisitSheetsProps, 'visit' | 'state'>) {
  const { shelfSpots: t } = useStrings();
  const { spotLayer, access } = state;
  // With no layer open, `shelfId` is null and the two others are undefined, so the layer below can
  // stay in the tree while it is hidden.
  const { shelfId = null, spotId, photoId } = spotLayer ?? {};
  // Going back sets both fields in one step: the layer shuts and the place prompt opens again at
  // 'loc'. Changes to the spots start a sync that nothing here waits for.
  return (
    <ShelfSpotsLayer
      visible={spotLayer !== null}
      shelfId={shelfId}
      initialPhotoId={photoId}
      initialSpotId={spotId}
      mode="pick"
      pickLabel={t.pickAtScan}
      canEdit={!access.isChild}
      onPick={(pick) => void pickSpot(visit, pick)}
      onBack={() => visit.put({ spotLayer: null, placePrompt: 'loc' })}
      onAddPhoto={access.isChild ? undefined : (id) => beginPlacePhoto(visit, id)}
      onChanged={() => void sync()}
    />
  );
}

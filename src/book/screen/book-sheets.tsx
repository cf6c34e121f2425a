/*
 * Maps each sheet's name to its component and draws them over the book page. Opening goes through
 * the `sheets` object of the page: its `opened` signal names the sheet in front, and each `Once`
 * compares that with its own name. A sheet is mounted at its first opening and then stays, and it
 * reports through `SheetClosed` when it has gone.
 */
import { type ComponentType, useState } from 'react';

import { useSignal } from '@/lib/signal';
import { SheetClosed } from '@/ui/sheet/closed';

import { AgeDataSheet, AgeRuleSheet } from '../ages/age-help';
import { SeriesShelf } from '../around/series-shelf';
import { CoverWhy, CropLayer } from '../cover/cover-layers';
import { Feelings, ReactionAsker } from '../feelings/feelings';
import { NamePrompt } from '../head/name-prompt';
import { CopySheet } from '../home/copy-sheet';
import { DeclineSheet } from '../home/decline-sheet';
import { PlanSheet } from '../home/plan-sheet';
import { AbilityHelpSheet } from '../insight/ability-help-sheet';
import { ContentNote } from '../insight/content-note';
import { BookLists } from '../lists/book-lists';
import { NoteEditor } from '../notes/note-editor';
import { NotesSheet } from '../notes/notes-sheet';
import { useBookPage } from '../page/book-page';
import { type SheetName } from '../page/sheets';
import { BookShots } from '../page-shots/book-shots';
import { PlaceViewer } from '../place/place-viewer';
import { FillLogSheet, LogSheet } from '../readings/log-sheets';
import { RecordsSheet } from '../readings/records-sheet';
import { VolumeToRead } from '../readings/volume-to-read';
import { BookReport } from '../report/book-report';
import { VolumeReportLayer } from '../report/volume-report-layer';
import { BookShare } from '../share/book-share';
import { LenderPicker, ShelfAsk, VolumesToShelve } from '../shelve/shelve-sheets';
import { IsbnToVolume, SetIsbn } from '../splitting/isbn-sheets';
import { VolumeList } from '../splitting/volume-list';
import { AllVolumes } from '../volumes/page-volumes';

/**
 * The `Record` type demands an entry for every `SheetName`, so a new name without a component
 * doesn't compile. The components take no props; what they need must come from the page's context
 * or from `sheets`.
 */
const SHEETS: Record<SheetName, ComponentType> = {
  records: RecordsSheet,
  log: LogSheet,
  fillLog: FillLogSheet,
  notes: NotesSheet,
  note: NoteEditor,
  plan: PlanSheet,
  lists: BookLists,
  copy: CopySheet,
  decline: DeclineSheet,
  place: PlaceViewer,
  feelings: Feelings,
  reaction: ReactionAsker,
  lender: LenderPicker,
  crop: CropLayer,
  contentNote: ContentNote,
  coverWhy: CoverWhy,
  shots: BookShots,
  shelveSet: VolumesToShelve,
  shelveSeries: SeriesShelf,
  shelfAsk: ShelfAsk,
  volumes: AllVolumes,
  pickVolume: VolumeToRead,
  share: BookShare,
  report: BookReport,
  volumeList: VolumeList,
  volumeReport: VolumeReportLayer,
  setIsbn: SetIsbn,
  isbnToVolume: IsbnToVolume,
  name: NamePrompt,
  abilityHelp: AbilityHelpSheet,
  ageData: AgeDataSheet,
  ageRule: AgeRuleSheet,
};

/** All sheets that can lie over the page. */
export const BookSheets = () =>
  Object.entries(SHEETS).map(([name, Sheet]) => (
    <Once key={name} name={name as SheetName} of={Sheet} />
  ));

/** Draws a sheet only from its first opening on. */
function Once({ name, of: Sheet }: { name: SheetName; of: ComponentType }) {
  const { sheets } = useBookPage();
  // There is a single signal for all sheets, so at most one of them counts as open at a time.
  const isOpen = useSignal(sheets.opened)?.name === name;
  const [wasOpened, setWasOpened] = useState(isOpen);
  // Setting state while drawing makes React draw this component again at once, so the sheet is
  // there without waiting for an effect. The check of `wasOpened` keeps that from looping. It
  // never goes back to false: a sheet removed as soon as `isOpen` ends could neither finish its
  // closing nor report it.
  if (isOpen && !wasOpened) setWasOpened(true);
  return (
    wasOpened && (
      <SheetClosed value={() => sheets.closed(name)}>
        <Sheet />
      </SheetClosed>
    )
  );
}

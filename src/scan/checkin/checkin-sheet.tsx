/*
 * Draws the bottom sheet on which a reading is checked before it is logged. The sheet keeps no
 * answers itself: they come in as props, each press goes out through a callback, and the changed
 * props draw the new choice. `CheckinSheet` decides whether the sheet shows and which buttons it
 * has, then hands all its props to the form, where `confirm` is no longer null. The number of
 * picked volumes matters in three places: the label of the submit button, the offer of a guided
 * reading, and whether the minutes are asked for as a total.
 */
import { Pressable, ScrollView, View } from 'react-native';

import { isUnidentified } from '@/lib/book-title';
import { Segments } from '@/log/entry/segments';
import { ReactionOptions, ReasonChips } from '@/log/reaction/choices';
import { useVolumeReads } from '@/log/volumes/use-volume-reads';
import { VOLUME_GRID_MAX, VolumePicker } from '@/log/volumes/volume-picker';
import { asChosen } from '@/platform/as-chosen';
import { type Book } from '@/store/books';
import { type Child } from '@/store/children';
import { type Reaction } from '@/store/reactions';
import { type ReadingMode } from '@/store/reading-logs';
import { type UiStrings } from '@/strings';
import { Avatar } from '@/ui/avatar';
import { useServiceOffers } from '@/sync/service-offers';
import { BottomSheet } from '@/ui/bottom-sheet';
import { CoverThumb } from '@/ui/cover-thumb';
import { IconCamera, IconChevronRight, IconPencil } from '@/ui/icons';
import { MaybeButton } from '@/ui/maybe-button';
import { KeepSwipe } from '@/ui/swipes';
import { Text } from '@/ui/text';
import { Font, Radius, themedStyles, useColors } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

import { type CheckinConfirm } from '../visit/state';
import { type CheckinHow } from './submit-checkin';

/** Minutes that are one tap away. */
const DURATIONS = [5, 10, 20];

/**
 * The answer so far, with the name to put into the question. `tags` holds keys of the
 * `reactionTags` strings, not their texts.
 */
interface CheckinReaction {
  /**
   * Null until a reaction is chosen; the reason chips stay away as long.
   */
  value: Reaction | null;
  tags: string[];
  childName: string | null;
}

interface CheckinSheetProps {
  /** Null while the sheet is closed. */
  confirm: CheckinConfirm | null;
  /** Hidden while a volume is photographed; it comes back as it was. */
  suspended?: boolean;
  /** True while another page lies over the sheet. */
  covered?: boolean;
  /**
   * Serves both the sheet's own closing and its cancel button.
   */
  onClose: () => void;
  /**
   * Without it the cover can't be pressed.
   */
  onOpenBook?: () => void;
  volPicks: string[];
  onToggleVolume: (volumeId: string) => void;
  onShootVolume: () => void;
  /**
   * The volume that a cover photo has led to; the picker gets it besides the picks.
   */
  recognizedId: string | null;
  childrenList: readonly Child[];
  childId: string | null;
  onPickChild: (childId: string) => void;
  /**
   * Null marks no cell. A number that isn't in `DURATIONS` is shown in the last cell.
   */
  duration: number | null;
  onPickDuration: (minutes: number) => void;
  onAskDuration: () => void;
  mode: ReadingMode | null;
  /**
   * Gets null when the chosen mode is pressed again, which takes the choice back.
   */
  onPickMode: (mode: ReadingMode | null) => void;
  onLogThenName: () => void;
  /** Set when the sheet asks the grown-up how the child liked the book. */
  reaction?: CheckinReaction | null;
  /**
   * Gets the whole answer each time, reaction and tags together. Null with no tags takes it back.
   */
  onReact: (reaction: Reaction | null, tags: string[]) => void;
  /**
   * Its link needs a book that was found by barcode too, so passing this alone doesn't show it.
   */
  onNotThis?: () => void;
  /**
   * The main button sends `stay`, the second one `read`.
   */
  onSubmit: (how: CheckinHow) => void;
}

/** Which book was read, to whom, how long and how. */
export function CheckinSheet(props: CheckinSheetProps) {
  const { confirm, suspended = false, volPicks, onClose, onSubmit } = props;
  const t = useStrings();
  const picked = volPicks.length;
  // With 3 volumes picked the label carries the count. With one or none a single reading is
  // logged, and the plain label will do.
  const submit = picked > 1 ? t.scan.submitCheckinN(picked) : t.scan.submitCheckin;
  // A guided reading is about one book: the picked volume, or the book itself if none is picked.
  // From two picks on, and for a book without a name, the second button is left out.
  const mayRead = confirm && picked <= 1 && !isUnidentified(confirm.book);
  // `suspended` changes only `visible`. The form hangs on `confirm` alone, so it is still passed
  // while a volume is photographed. Room for the keyboard is asked for only if there are more than
  // `VOLUME_GRID_MAX` volumes; a closed sheet counts as 0.
  return (
    <BottomSheet
      visible={!!confirm && !suspended}
      onClose={onClose}
      inline
      scroll
      suspended={props.covered}
      avoidKeyboard={(confirm?.volumes.length ?? 0) > VOLUME_GRID_MAX}
      action={confirm && { label: submit, icon: 'check', onPress: () => onSubmit('stay') }}
      secondary={
        mayRead ? { label: t.capsule.actionCoread, onPress: () => onSubmit('read') } : null
      }
      dismiss={confirm && { label: t.common.cancel, icon: 'close', onPress: onClose }}
    >
      {confirm && <CheckinForm {...props} confirm={confirm} />}
    </BottomSheet>
  );
}

/** What the sheet says of a book without a name, for which the search may still be running. */
function namelessHint({ ai_status }: Book, readsPhotos: boolean, { scan, byHand }: UiStrings) {
  // Any other status counts as a search that has ended, whether or not it found something.
  const isSought = ai_status === 'pending';
  if (readsPhotos) return isSought ? scan.soughtHint : scan.unidentifiedHint;
  return isSought ? byHand.soughtHint : byHand.checkinHint;
}

/**
 * Rows come and go with the book: a set shows its volumes, or a note if it has none yet, and other
 * books show neither. The child row is left out when there are no children.
 */
function CheckinForm(props: CheckinSheetProps & { confirm: CheckinConfirm }) {
  const { confirm, reaction, mode, onPickMode } = props;
  const { book, volumes } = confirm;
  // Hooks can't be called on a condition, so this runs for a single book as well, with the empty
  // list that it has for volumes.
  const reads = useVolumeReads(volumes, props.childId);
  const { readsPhotos } = useServiceOffers(book);
  // Has to follow the same flag as `namelessHint`, or the icon would show a camera beside the text
  // about typing.
  const NameIcon = readsPhotos ? IconCamera : IconPencil;
  const t = useStrings();
  const c = useColors();
  const s = useStyles();
  return (
    <View style={s.form}>
      <BookHead {...props} />
      <View style={s.line} />
      {isUnidentified(book) && (
        <Pressable accessibilityRole="button" onPress={props.onLogThenName} style={s.warning}>
          <NameIcon size={18} color={c.accentText} />
          <Text style={s.warningText}>{namelessHint(book, readsPhotos, t)}</Text>
          <IconChevronRight size={15} color={c.accentText} />
        </Pressable>
      )}
      {book.kind === 'set' && volumes.length > 0 && (
        <VolumePicker
          volumes={volumes}
          reads={reads}
          picks={props.volPicks}
          onToggle={props.onToggleVolume}
          onShootCover={props.onShootVolume}
          recognizedId={props.recognizedId}
        />
      )}
      {book.kind === 'set' && volumes.length === 0 && (
        <View>
          <Text style={s.label}>{t.scan.isSet}</Text>
          <Text style={s.note}>{t.scan.noVolumesYet}</Text>
        </View>
      )}
      {props.childrenList.length > 0 && (
        <ChildRow all={props.childrenList} childId={props.childId} onPick={props.onPickChild} />
      )}
      <DurationRow {...props} isTotal={props.volPicks.length > 1} />
      <View style={s.modeRow}>
        <Text style={[s.label, s.modeLabel]}>{t.coread.modeLabel}</Text>
        <Segments
          label={t.coread.modeLabel}
          of={[
            { value: 'together', label: t.coread.modeTogether },
            { value: 'solo', label: t.coread.modeSolo },
          ]}
          chosen={mode}
          onPress={(value) => onPickMode(value === mode ? null : value)}
        />
      </View>
      {reaction && <ReactionBlock reaction={reaction} onReact={props.onReact} />}
    </View>
  );
}

type BookHeadProps = Pick<CheckinSheetProps, 'onOpenBook' | 'onNotThis'> & {
  confirm: CheckinConfirm;
};

/** A book that has come back is new on the shelf, but isn't called new if it was read before. */
export const readingLabel = (
  { isNew, isHome, readCount }: Pick<CheckinConfirm, 'isNew' | 'isHome' | 'readCount'>,
  t: UiStrings['scan'],
): string => {
  // `readCount` leaves out the reading that is about to be logged, so the number shown is one
  // higher: 12 earlier readings give the 13th. `isNew` alone isn't enough for the first label; a
  // book that isn't at home gets the other wording even at 0.
  if (isNew && isHome && readCount === 0) return t.firstRead;
  return (isHome ? t.nthRead : t.nthReadElsewhere)(String(readCount + 1));
};

/**
 * Shows the book and how many times it was read, with the way to another book if the barcode led
 * to the wrong one.
 */
function BookHead({ confirm, onOpenBook, onNotThis }: BookHeadProps) {
  const { scan: t } = useStrings();
  const s = useStyles();
  const { book, scanIsbn } = confirm;
  // The title does the same on a press as the cover, so the cover is kept from screen readers and
  // from the tab order; otherwise they would meet the same button twice. The title is a polite
  // live region, so a name that changes while the sheet is open is read out.
  return (
    <View style={s.head}>
      <Pressable
        accessible={false}
        disabled={!onOpenBook}
        onPress={onOpenBook}
        aria-hidden
        tabIndex={-1}
      >
        <CoverThumb uri={book.cover_url} title={book.title} width={66} radius={8} />
      </Pressable>
      <View style={s.headTexts}>
        <MaybeButton onPress={onOpenBook}>
          <Text
            accessibilityRole="header"
            accessibilityLiveRegion="polite"
            numberOfLines={2}
            style={s.title}
          >
            {book.title}
          </Text>
        </MaybeButton>
        {!!book.author && (
          <Text numberOfLines={1} style={s.note}>
            {book.author}
          </Text>
        )}
        <Text style={s.badge}>{readingLabel(confirm, t)}</Text>
        {onNotThis && scanIsbn !== null && (
          <Pressable accessibilityRole="button" hitSlop={8} onPress={onNotThis}>
            <Text style={s.link}>{t.notThis}</Text>
          </Pressable>
        )}
      </View>
    </View>
  );
}

interface ChildRowProps {
  all: readonly Child[];
  childId: string | null;
  onPick: (childId: string) => void;
}

function ChildRow({ all, childId, onPick }: ChildRowProps) {
  const { scan: t } = useStrings();
  const s = useStyles();
  // The list reaches 24 beyond the form on both sides and pads its content by the same 24, so the
  // first child lines up with the label, yet the row can scroll through the margin. With
  // `handled`, a tap on a child counts at once while the keyboard is open instead of only closing
  // it.
  return (
    <KeepSwipe>
      <Text style={s.label}>{t.readTo}</Text>
      <ScrollView
        horizontal
        keyboardShouldPersistTaps="handled"
        showsHorizontalScrollIndicator={false}
        style={s.bleed}
        contentContainerStyle={s.children}
      >
        {all.map(({ id, name, avatar_url: photo }) => (
          <Pressable
            key={id}
            accessibilityRole="button"
            {...asChosen(id === childId)}
            onPress={() => onPick(id)}
            style={[s.child, id === childId && s.chosen]}
          >
            {/* An accented circle could not be seen on the chosen child's accented button. */}
            <Avatar name={name} size={24} selected={id !== childId} photo={photo} />
            <Text numberOfLines={1} style={[s.choiceText, id === childId && s.chosenText]}>
              {name}
            </Text>
          </Pressable>
        ))}
      </ScrollView>
    </KeepSwipe>
  );
}

type DurationRowProps = Pick<CheckinSheetProps, 'duration' | 'onPickDuration' | 'onAskDuration'> & {
  isTotal: boolean;
};

function DurationRow({ duration, onPickDuration, onAskDuration, isTotal }: DurationRowProps) {
  const { scan: t } = useStrings();
  const s = useStyles();
  // 25 is custom, 10 is not, and null is neither: then no cell is marked.
  const isCustom = duration !== null && !DURATIONS.includes(duration);
  // The label is the React key as well, so the labels within the row have to differ.
  const cell = (label: string, isChosen: boolean, onPress: () => void) => (
    <Pressable
      key={label}
      accessibilityRole="button"
      {...asChosen(isChosen)}
      onPress={onPress}
      style={[s.minutes, isChosen && s.chosen]}
    >
      <Text numberOfLines={1} style={[s.choiceText, isChosen && s.chosenText]}>
        {label}
      </Text>
    </Pressable>
  );
  // The last cell shows a custom value once there is one, but a press on it still asks, so 25 can
  // be changed to another number.
  return (
    <View>
      <Text style={s.label}>{isTotal ? t.howLongTotal : t.howLong}</Text>
      <View style={s.cells}>
        {DURATIONS.map((minutes) =>
          cell(t.minutes(minutes), minutes === duration, () => onPickDuration(minutes)),
        )}
        {cell(isCustom ? t.customMinutes(duration) : t.custom, isCustom, onAskDuration)}
      </View>
    </View>
  );
}

/**
 * The keys are the same in each language, so the picked tags don't depend on the one in use.
 */
const tagsOf = ({ reactionTags }: UiStrings): string[] => Object.keys(reactionTags);

interface ReactionBlockProps {
  reaction: CheckinReaction;
  onReact: CheckinSheetProps['onReact'];
}

/**
 * Each press reports reaction and tags as a pair, because `onReact` replaces both.
 */
function ReactionBlock({ reaction, onReact }: ReactionBlockProps) {
  const t = useStrings();
  const s = useStyles();
  const { value, tags, childName } = reaction;
  // Pressing the chosen reaction again clears it along with its tags. Going straight from one
  // reaction to another keeps the tags. The chips send the present reaction with their new tags,
  // which is why they need a `value` to be shown at all.
  return (
    <View>
      <View style={s.askHead}>
        <Text style={s.label}>{t.reaction.askTitle(childName)}</Text>
        <Text style={s.note}>{t.reaction.inlineOptional}</Text>
      </View>
      <ReactionOptions
        t={t}
        isChild={false}
        chosen={value}
        onPress={(next) => (next === value ? onReact(null, []) : onReact(next, tags))}
      />
      {value && (
        <View style={s.reasons}>
          <ReasonChips
            t={t}
            isChild={false}
            tags={tagsOf(t)}
            chosen={tags}
            onChange={(next) => onReact(value, next)}
          />
        </View>
      )}
    </View>
  );
}

/**
 * In a style list the later entry wins, so `chosen` and `chosenText` have to follow the base
 * style. `modeLabel` comes after `label` for the same reason: it takes back the bottom margin,
 * which would push the text off the middle of its row.
 */
const useStyles = themedStyles((c) => ({
  form: { gap: 20, paddingBottom: 6 },
  head: { flexDirection: 'row', gap: 16 },
  headTexts: { flex: 1, alignItems: 'flex-start', gap: 5 },
  title: { fontFamily: Font.bold, fontSize: 18, lineHeight: 25, color: c.ink },
  note: { fontFamily: Font.regular, fontSize: 13, lineHeight: 18, color: c.ink3 },
  badge: {
    paddingHorizontal: 9,
    paddingVertical: 3,
    borderRadius: 9,
    overflow: 'hidden',
    fontFamily: Font.medium,
    fontSize: 12,
    lineHeight: 16,
    color: c.accentText,
    backgroundColor: c.tint,
  },
  link: { fontFamily: Font.medium, fontSize: 13, lineHeight: 19, color: c.accentText },
  line: { height: 1, backgroundColor: c.line },
  warning: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    padding: 14,
    borderRadius: Radius.inner,
    backgroundColor: c.tint,
  },
  warningText: {
    flex: 1,
    fontFamily: Font.medium,
    fontSize: 13,
    lineHeight: 19,
    color: c.accentText,
  },
  label: {
    marginBottom: 10,
    fontFamily: Font.semibold,
    fontSize: 14,
    lineHeight: 20,
    color: c.ink,
  },
  bleed: { marginHorizontal: -24 },
  children: { gap: 8, paddingHorizontal: 24 },
  child: {
    height: 40,
    maxWidth: 200,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    paddingLeft: 8,
    paddingRight: 14,
    borderRadius: Radius.pill,
    backgroundColor: c.surface,
  },
  cells: { flexDirection: 'row', gap: 8 },
  minutes: {
    flex: 1,
    height: 44,
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: 4,
    borderRadius: Radius.chip,
    backgroundColor: c.surface,
  },
  chosen: { backgroundColor: c.accent },
  choiceText: { fontFamily: Font.medium, fontSize: 14, lineHeight: 19, color: c.ink2 },
  chosenText: { fontFamily: Font.semibold, color: c.onAccent },
  modeRow: { flexDirection: 'row', alignItems: 'center', gap: 12 },
  modeLabel: { flex: 1, marginBottom: 0 },
  askHead: { flexDirection: 'row', justifyContent: 'space-between', gap: 12 },
  reasons: { marginTop: 12 },
}));

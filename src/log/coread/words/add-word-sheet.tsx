/*
 * Lets the user mark a word of the book, with its line, page number, photo and meaning, and then
 * goes on to the next word. One draft holds what was typed, picked or photographed, and the parts
 * of the sheet change it through the same `change` function. Two hooks work beside it: one has a
 * photographed page read, the other looks up the word and keeps track of the chosen meaning.
 * Saving hands the entry to the parent and may happen while a page is still being read; the
 * unfinished reading is then passed on with the new word's id. Each time the sheet turns to
 * another word, draft, reading and choice have to be reset together, which `begin` does.
 */
import { useRef, useState } from 'react';
import { Pressable, ScrollView, View } from 'react-native';

import { errorText } from '@/api/errors';
import { type WordLookup } from '@/api/words';
import { Limits } from '@/constants/limits';
import { useAction } from '@/lib/use-action';
import { useLive } from '@/lib/use-live';
import { useOnOpen } from '@/lib/use-on-open';
import { asChosen } from '@/platform/as-chosen';
import { shownTitle } from '@/strings/shown-title';
import { BottomSheet } from '@/ui/bottom-sheet';
import { IconCamera } from '@/ui/icons';
import { Image } from '@/ui/image';
import { SheetTitle } from '@/ui/sheet-title';
import { Text } from '@/ui/text';
import { TextField } from '@/ui/text-field';
import { Font, ON_DARK, Radius, themedStyles } from '@/ui/theme';

import { type PageRead, readPage, shootPage } from '../../words/page-photo';
import {
  compactSenses,
  detectWordLang,
  displaySenses,
  matchLine,
  phoneticText,
  sensesOf,
  senseText,
  withoutFullStop,
  wordKey,
} from '../../words/senses';
import { isChineseBook } from '../load-session';
import { useSession } from '../session';
import { useWordLookup } from './use-word-lookup';
import { WordChips } from './word-chips';
import {
  alsoOnPage,
  changed,
  EMPTY_WORD,
  entryOf,
  isWord,
  lineOf,
  nextWord,
  type OfferedWord,
  pickedWord,
  type WordDraft,
  type WordEntry,
} from './word-draft';

/** The sheet's margin. */
const SIDE = 24;

/** A photographed page that the service is still reading, while its word has already been saved. */
export interface LatePage {
  /**
   * Still running when it is handed over, so the receiver has to await it and deal with its
   * failure.
   */
  reading: Promise<PageRead>;
  /** Whether the user has chosen the meaning. Then the line from the page doesn't change it. */
  keepsMeaning: boolean;
}

interface AddWordSheetProps {
  visible: boolean;
  /** What other families marked in the book. */
  offered: OfferedWord[];
  /**
   * Holds keys as `wordKey` makes them, not words as they are written, so look a word up by its
   * key.
   */
  marked: ReadonlySet<string>;
  /** The offered word to begin with. */
  pick: OfferedWord | null;
  onClose: () => void;
  /**
   * Gets the offered word's own spelling. The parent decides whether the sheet stays open
   * afterwards.
   */
  onSkip: (word: string) => void;
  /**
   * Resolves to the id of the saved word, or to null if nothing was saved. On null the draft
   * stays, so that the user can correct it.
   */
  onSave: (entry: WordEntry) => Promise<string | null>;
  /**
   * Called after `onSave` has given an id, and only if a page was still being read at that time.
   */
  onLatePage: (id: string, late: LatePage) => void;
}

/**
 * A line of text below the fields. One that warns is coloured and stays even when the word has its
 * line; another one disappears then, unless a page is being read.
 */
interface Hint {
  text: string;
  warns: boolean;
}

/** Marks words of the book, one after the other. */
export function AddWordSheet(props: AddWordSheetProps) {
  const { visible, offered, marked, pick, onClose, onSkip, onSave, onLatePage } = props;
  const s = useStyles();
  const { t, uiLang, child, book } = useSession();
  const { coread } = t;
  const [typed, setTyped] = useState(EMPTY_WORD);
  // The text field shows `typed.word` just as it was entered, while lookup, labels and saving use
  // this cleaned word. Putting the cleaned word back into the field would change the text under
  // the user's cursor.
  const draft = { ...typed, word: withoutFullStop(typed.word) };
  // Builds on the latest state rather than on that of this render. A page's answer arrives seconds
  // later and must not undo what was typed in the meantime.
  const change = (part: Partial<WordDraft>) => setTyped((was) => changed(was, part));
  const page = usePageReading(draft.word, change);
  const sense = useChosenSense(draft, uiLang);

  // The one way to turn to another word. Without `letGo`, a page still being read would put its
  // photo and line into the next word's draft, and without `forget` an old tap would count again
  // if the same word came back.
  const begin = (next: WordDraft) => {
    setTyped(next);
    page.letGo();
    sense.forget();
  };
  // A word picked outside is filled in and also kept as `picked`, so that its shared meaning can
  // be shown without a lookup. Opened without one, the sheet starts empty.
  useOnOpen(visible, () => begin({ ...EMPTY_WORD, word: pick?.word ?? '', picked: pick }));

  const save = useAction(async (live) => {
    // The keyboard's done key runs this too, and the disabled state of the save button doesn't
    // stop it there.
    if (!isWord(draft.word)) return;
    const id = await onSave(entryOf(draft, sense.answer, sense.chosen));
    if (!id) return;
    // The parent takes over the running promise and adds the page to the saved word. After
    // `begin`, this sheet ignores the same answer. A tapped meaning is passed on as a choice to
    // keep.
    if (page.reading) onLatePage(id, { reading: page.reading, keepsMeaning: sense.isTapped });
    // The save may outlast the sheet, so the draft is renewed only if this run is still live.
    if (live()) begin(nextWord(draft, draft.word));
  });

  const line = lineOf(draft);
  const shown = pickedWord(draft);
  // The word's own language comes first, and the book decides only when none is detected. So an
  // empty field in a Chinese book gets the Chinese label, while a word detected as another
  // language gets the other label even there.
  const isChinese = (detectWordLang(draft.word) ?? (isChineseBook(book, uiLang) && 'zh')) === 'zh';
  const onPage = alsoOnPage(draft, marked, offered);
  // Once the word has its line, the hint to choose one is left out.
  const hint = page.reading || page.hint?.warns || !line.text.trim() ? page.hint : null;
  return (
    <BottomSheet
      dark
      scroll
      avoidKeyboard
      takesFocus
      closeX
      visible={visible}
      onClose={onClose}
      action={{
        label: page.reading ? coread.saveInBackground : coread.save,
        icon: 'check',
        busy: save.busy,
        disabled: !isWord(draft.word),
        onPress: save.run,
      }}
    >
      <SheetTitle dark>{coread.addWordTitle}</SheetTitle>
      <Text numberOfLines={1} style={s.sub}>
        {coread.sheetSub(child?.name, book && shownTitle(book, t))}
      </Text>
      <View style={s.fields}>
        <TextField
          dark
          autoFocus
          autoCapitalize="none"
          autoCorrect={false}
          returnKeyType="done"
          maxLength={Limits.word}
          label={isChinese ? coread.wordPhZh : coread.wordPh}
          placeholder={isChinese ? coread.wordPhZh : coread.wordPh}
          value={typed.word}
          onChangeText={(word) => change({ word })}
          onSubmitEditing={save.run}
          style={s.word}
        />
        <View style={s.row}>
          <TextField
            dark
            multiline
            label={coread.sentencePh}
            placeholder={coread.sentencePh}
            maxLength={Limits.wordLine}
            value={line.text}
            onChangeText={(text) => change({ line: { text, trans: null } })}
            style={s.line}
          />
          <View style={s.side}>
            <TextField
              dark
              label={coread.pagePh}
              placeholder={coread.pagePh}
              keyboardType="number-pad"
              maxLength={4}
              value={draft.page}
              onChangeText={(text) => change({ page: text })}
              style={s.page}
            />
            <Pressable
              accessibilityRole="button"
              accessibilityLabel={draft.photo ? coread.retake : coread.takePhoto}
              disabled={page.reading !== null}
              onPress={page.take}
              style={[s.camera, page.reading !== null && s.dimmed]}
            >
              {draft.photo ? (
                <Image source={{ uri: draft.photo.uri }} contentFit="cover" style={s.thumb} />
              ) : (
                <IconCamera size={20} color={ON_DARK.ink} />
              )}
            </Pressable>
          </View>
        </View>
        <Text style={s.small}>{coread.photoPrivate}</Text>
        {line.trans && !!line.text.trim() && (
          <Text numberOfLines={3} style={s.text}>
            {line.trans}
          </Text>
        )}
        {hint && <Text style={[s.text, hint.warns && s.warning]}>{hint.text}</Text>}
        {!line.text.trim() && <PageLines draft={draft} change={change} />}
        {onPage.length > 0 && (
          <View style={s.group}>
            <Text style={s.label}>{coread.samePage}</Text>
            <WordChips
              words={onPage}
              inset={SIDE}
              onPick={(word) => change({ word: word.word, picked: word })}
            />
          </View>
        )}
        <Meaning draft={draft} sense={sense} line={line.text} uiLang={uiLang} />
        {shown && (
          <Pressable
            accessibilityRole="button"
            hitSlop={8}
            onPress={() => {
              // Reports the offered word first and then moves the draft on past it, so the word is
              // not saved.
              onSkip(shown.word);
              begin(nextWord(draft, shown.word));
            }}
          >
            <Text style={s.link}>{coread.skipWord}</Text>
          </Pressable>
        )}
        {offered.length > 0 && (
          <View style={s.group}>
            <Text style={s.label}>{coread.sharedTitle}</Text>
            <WordChips
              words={offered}
              inset={SIDE}
              onPick={(word) => change({ word: word.word, picked: word })}
            />
          </View>
        )}
      </View>
    </BottomSheet>
  );
}

/** Photographs the page and has the service read it. The word can be saved in the meantime. */
function usePageReading(word: string, change: (part: Partial<WordDraft>) => void) {
  const { t, uiLang, bookId } = useSession();
  const { coread } = t;
  // Kept as a promise and not as a flag, because saving has to hand it on. That it is set also
  // means busy: the camera is disabled and the save button gets its other label.
  const [reading, setReading] = useState<Promise<PageRead> | null>(null);
  const [hint, setHint] = useState<Hint | null>(null);
  // Numbers the attempts, so that a late answer can tell that it is out of date. If a photo starts
  // turn 1 and `letGo` raises the count to 2, the answer of turn 1 no longer matches and is
  // dropped.
  const turn = useRef(0);
  const begin = useLive();
  const warn = (text: string) => setHint({ text, warns: true });

  const take = async () => {
    const isLive = begin();
    const own = ++turn.current;
    const isNewest = () => isLive() && turn.current === own;
    try {
      // Ends quietly when there is no photo. `warn` is passed along so that a problem with taking
      // it can be shown as a hint.
      const photo = await shootPage(warn);
      if (!photo || !isNewest()) return;
      setHint({ text: coread.photoReading, warns: false });
      const pending = readPage(photo, { bookId, word, uiLang });
      // Stored before the await, so that the word can be saved while the service is reading.
      setReading(pending);
      const answer = await pending;
      // Checked again after the wait, since the sheet may have closed or turned to another word.
      if (!isNewest()) return;
      const { uri, photo_url, lines, others, sentence, sentence_trans: trans } = answer;
      // The sentence found by the service wins. Without one, the lines of the page are searched
      // for the word.
      const found = sentence ? { text: sentence, trans } : matchLine(lines, word);
      // `word` is the one that was in the field when the photo was started. It is stored with the
      // result because the user may have typed something else since.
      change({ photo: { uri, photo_url, lines, others, word, found } });
      // A found line needs no hint. Lines without a match ask the user to choose from the list,
      // and a page without any text gives a warning.
      if (found) setHint(null);
      else if (lines.length > 0) setHint({ text: coread.photoLines(lines.length), warns: false });
      else warn(coread.photoNoText);
    } catch (error) {
      // An outdated attempt fails silently, for its message would appear beside a different word.
      if (isNewest()) warn(errorText(error));
    }
    // Only the newest attempt may end the busy state. After `letGo` it has been cleared already
    // and might belong to a later photo.
    if (isNewest()) setReading(null);
  };
  return {
    take: () => void take(),
    reading,
    hint,
    /** Lets go of a page that is still being read, since the sheet is about another word now. */
    letGo() {
      // This doesn't cancel the request. It makes the running attempt outdated, while a parent
      // that was given the promise can still use its answer.
      turn.current += 1;
      setReading(null);
      setHint(null);
    },
  };
}

/** The meaning that fits the line, unless the user taps another. */
function useChosenSense(draft: WordDraft, uiLang: string) {
  const offered = pickedWord(draft);
  // An offered word that brings its own senses needs no lookup; passing null below turns the
  // lookup off.
  const isKnown = !!offered && sensesOf(offered).length > 0;
  const word = isWord(draft.word) && !isKnown ? draft.word : null;
  // The line is part of the question, so a changed line asks again and may bring a different
  // `pick` for the same word.
  const { answer, looking } = useWordLookup(word, lineOf(draft).text, uiLang);
  // The tap is stored with its word's key. Typing another word makes it invalid by itself, without
  // an effect that clears it.
  const [tapped, setTapped] = useState<{ word: string; at: number } | null>(null);
  // These are the senses to show, possibly fewer than the answer has. Positions such as `pick`,
  // `tapped.at` and `chosen` count in `answer.senses`, not in this list.
  const senses = answer ? displaySenses(answer.senses, uiLang) : [];
  const isTapped = !!tapped && tapped.word === wordKey(draft.word);
  const wanted = isTapped ? tapped.at : (answer?.pick ?? 0);
  // Looks for the same object, so `displaySenses` has to return the answer's own senses and not
  // copies.
  const first = answer && senses[0] ? answer.senses.indexOf(senses[0]) : 0;
  // A wanted sense that isn't shown gives way to the first shown one. If the answer has three
  // senses, `pick` is 0 and only those at 1 and 2 are shown, then `first` is 1 and so is `chosen`.
  const chosen = answer && senses.includes(answer.senses[wanted]!) ? wanted : first;
  return {
    answer,
    looking,
    senses,
    chosen,
    isTapped,
    // `at` is the position in `answer.senses`, and from now on it beats the service's pick for
    // this word.
    tap: (at: number) => setTapped({ word: wordKey(draft.word), at }),
    forget: () => setTapped(null),
  };
}

interface PageLinesProps {
  draft: WordDraft;
  change: (part: Partial<WordDraft>) => void;
}

/**
 * Offers the lines read from the photo to choose from. The sheet shows this only while the word
 * has no line, so tapping a line with text also removes the list. Without a photo or without lines
 * it renders nothing.
 */
function PageLines({ draft, change }: PageLinesProps) {
  const s = useStyles();
  const lines = draft.photo?.lines ?? [];
  if (lines.length === 0) return null;
  return (
    <ScrollView nestedScrollEnabled keyboardShouldPersistTaps="handled" style={s.lines}>
      {lines.map((line, at) => (
        <Pressable
          key={at}
          accessibilityRole="button"
          onPress={() => change({ line })}
          style={({ pressed }) => [s.pageLine, pressed && s.pressed]}
        >
          <Text numberOfLines={2} style={s.pageLineText}>
            {line.text}
          </Text>
          {line.trans && (
            <Text numberOfLines={2} style={s.small}>
              {line.trans}
            </Text>
          )}
        </Pressable>
      ))}
    </ScrollView>
  );
}

interface MeaningProps {
  draft: WordDraft;
  /**
   * The sheet's own state, not a second lookup, so the meaning marked here is the one that gets
   * saved.
   */
  sense: ReturnType<typeof useChosenSense>;
  line: string;
  uiLang: string;
}

/**
 * Shows one of three things, in this order: that the lookup is running, the meaning that an
 * offered word brings along, or the looked-up senses to choose from. With none of them it shows
 * nothing, and the word can be saved all the same.
 */
function Meaning({ draft, sense, line, uiLang }: MeaningProps) {
  const s = useStyles();
  const { coread } = useSession().t;
  const { answer, looking, senses } = sense;
  const offered = pickedWord(draft);
  const lang = detectWordLang(draft.word);
  // When just the line changes, the word's last answer stays visible during the new lookup instead
  // of giving way to this text.
  if (looking && !answer) {
    return (
      <View style={s.meaningHead}>
        <Text style={s.text}>{coread.looking(draft.word.trim())}</Text>
        <Text style={s.small}>{coread.noWait}</Text>
      </View>
    );
  }
  // Empty when the offered word has no meaning to tell in this language; then the looked-up answer
  // is used.
  const told = offered && compactSenses(offered, uiLang, lang);
  if (offered && told) {
    return (
      <View style={s.group}>
        <WordLine word={offered.word} phonetic={phoneticText(offered.phonetic, lang)} />
        <Text numberOfLines={1} style={s.text}>
          {told}
        </Text>
      </View>
    );
  }
  if (!answer) return null;
  return (
    <View style={s.group}>
      <WordLine
        word={answer.word}
        phonetic={phoneticText(answer.phonetic, lang)}
        note={noteOn(answer, line, coread)}
      />
      <View style={s.senses}>
        {senses.map((one) => {
          // Turns the shown sense back into its position in the answer, which both `chosen` and
          // `tap` expect.
          const at = answer.senses.indexOf(one);
          const selected = at === sense.chosen;
          return (
            <Pressable
              key={at}
              accessibilityRole="button"
              {...asChosen(selected)}
              onPress={() => sense.tap(at)}
              style={[s.sense, selected && s.chosenSense]}
            >
              <Text style={[s.senseText, selected && s.chosenSenseText]}>
                {senseText(one, uiLang, lang)}
              </Text>
            </Pressable>
          );
        })}
      </View>
    </View>
  );
}

/** Says that the meaning was chosen to fit the line, or that it comes from an AI. */
function noteOn(
  { senses, source }: WordLookup,
  line: string,
  t: { pickedBySentence: string; aiMeaning: string },
): string | null {
  // The note on the line goes first, but needs a line and a real choice. An AI answer with a
  // single sense therefore gets the AI note even if there is a line.
  if (line.trim() && senses.length > 1) return t.pickedBySentence;
  return source === 'ai' ? t.aiMeaning : null;
}

interface WordLineProps {
  word: string;
  phonetic: string | null;
  note?: string | null;
}

/**
 * The phonetic text is nested in the word's own text, so the two wrap together as one run, while
 * the note stands at the other end of the row.
 */
function WordLine({ word, phonetic, note }: WordLineProps) {
  const s = useStyles();
  return (
    <View style={s.meaningHead}>
      <Text style={s.found}>
        {word}
        {phonetic && <Text style={s.small}>{`  ${phonetic}`}</Text>}
      </Text>
      {note && <Text style={s.small}>{note}</Text>}
    </View>
  );
}

/**
 * Each sense has a transparent border of the same width as the chosen one's, so selecting it
 * changes the colour without shifting the layout.
 */
const useStyles = themedStyles((c) => ({
  sub: { fontFamily: Font.regular, fontSize: 13, lineHeight: 18, color: ON_DARK.ink3 },
  fields: { gap: 12, marginTop: 16 },
  word: { fontFamily: Font.semibold, fontSize: 20 },
  row: { flexDirection: 'row', gap: 10 },
  line: { flex: 1, minHeight: 114, fontSize: 15 },
  side: { width: 76, gap: 10 },
  page: { textAlign: 'center', paddingHorizontal: 6 },
  camera: {
    height: 52,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: Radius.inner,
    overflow: 'hidden',
    backgroundColor: ON_DARK.fill,
  },
  dimmed: { opacity: 0.5 },
  thumb: { width: '100%', height: '100%' },
  small: { fontFamily: Font.regular, fontSize: 12.5, lineHeight: 18, color: ON_DARK.ink3 },
  text: { fontFamily: Font.regular, fontSize: 14, lineHeight: 20, color: ON_DARK.ink2 },
  warning: { color: c.accent },
  group: { gap: 8 },
  label: { fontFamily: Font.medium, fontSize: 13, lineHeight: 18, color: ON_DARK.ink2 },
  link: { fontFamily: Font.medium, fontSize: 14, lineHeight: 20, color: ON_DARK.ink2 },
  lines: { maxHeight: 132, borderRadius: Radius.inner, backgroundColor: ON_DARK.fill },
  pageLine: { paddingVertical: 9, paddingHorizontal: 14 },
  pageLineText: { fontFamily: Font.regular, fontSize: 14, lineHeight: 20, color: ON_DARK.ink },
  pressed: { backgroundColor: ON_DARK.pressed },
  meaningHead: {
    flexDirection: 'row',
    alignItems: 'baseline',
    justifyContent: 'space-between',
    gap: 10,
  },
  found: {
    flexShrink: 1,
    fontFamily: Font.semibold,
    fontSize: 16,
    lineHeight: 22,
    color: ON_DARK.ink,
  },
  senses: { gap: 6 },
  sense: {
    paddingVertical: 9,
    paddingHorizontal: 14,
    borderRadius: Radius.inner,
    borderWidth: 1,
    borderColor: 'transparent',
    backgroundColor: ON_DARK.fill,
  },
  chosenSense: { borderColor: c.accent },
  senseText: { fontFamily: Font.regular, fontSize: 14, lineHeight: 20, color: ON_DARK.ink2 },
  chosenSenseText: { color: ON_DARK.ink },
}));

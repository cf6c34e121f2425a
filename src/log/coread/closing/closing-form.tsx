/*
 * Draws the form that closes a reading: minutes, page, mode or finished, badges and a note.
 * Minutes and mode live in the session, which the cards read through useSession. The rest is the
 * draft in `closing`, handed down as a prop and altered by calling `change` with just the fields
 * that differ. The cards keep no copy of what is entered, and nothing is logged from here.
 * `access.isChild` decides which cards appear and how far the minutes may go.
 */
import { useState } from 'react';
import { Pressable, TextInput, View } from 'react-native';

import { Limits } from '@/constants/limits';
import { SHORT_PAGES } from '@/constants/short-book';
import { digitsIn } from '@/lib/digits';
import { artKey } from '@/milestones/badge';
import { achievementCopy } from '@/milestones/badge-texts';
import { PopBadge } from '@/milestones/pop-badge';
import { shownTitle } from '@/strings/shown-title';
import { IconMinus, IconPlus } from '@/ui/icons';
import { Switch } from '@/ui/switch';
import { Text } from '@/ui/text';
import { TextField } from '@/ui/text-field';
import { Column, Font, ON_DARK, Radius, themedStyles, useColors } from '@/ui/theme';
import { TypingScroll } from '@/ui/typing-scroll';
import { useTypedDigits } from '@/ui/use-typed-digits';

import { Segments } from '../../entry/segments';
import { NoteAudience } from '../../notes/note-audience';
import { NoteVisibility } from '../../notes/note-visibility';
import { ChildFeelCard } from '../../reaction/child-feel-card';
import { useSession } from '../session';
import { type Closing } from './use-closing';

/**
 * The upper limit for an adult, who may correct the minutes upwards. A child's limit is the
 * measured time instead.
 */
const MOST_MINUTES = 600;
const CAPSULE_ROOM = 130;

/** What is still to say about the reading before it goes into the log. */
export function ClosingForm({ closing }: { closing: Closing }) {
  const s = useStyles();
  const { immersive } = useColors();
  const { t, book, access, child, added } = useSession();
  const { coread } = t;
  const { isChild } = access;
  // A short book ends with the sitting. A novel mostly goes on another day.
  const isWhole = !isChild && !!book?.pages && book.pages <= SHORT_PAGES;
  // Counts what was added during the session. If the line comes back empty, the hint below is left
  // out altogether.
  const written = coread.sessionLine(added.words.length, added.notes.length);
  // `isWhole` is false for a child, for a missing book, for one without a page count and for one
  // longer than SHORT_PAGES, and all of these get doneSubChild. The title is empty as long as
  // there is no book. BadgeCard decides for itself whether it has anything to draw.
  return (
    <TypingScroll style={s.content} fadeColor={immersive} below={CAPSULE_ROOM}>
      <Text style={s.sub}>
        {(isWhole ? coread.doneSub : coread.doneSubChild)(book ? shownTitle(book, t) : '')}
      </Text>
      <MinutesCard />
      <PageCard closing={closing} />
      {isChild ? <FinishedCard closing={closing} /> : <ModeCard />}
      <BadgeCard closing={closing} />
      <NoteCard closing={closing} />
      {!!written && <Text style={s.hint}>{written}</Text>}
      {!child && (
        <View style={s.card}>
          <Text style={s.title}>{coread.whoCard}</Text>
          <Text style={s.text}>{coread.whoCardBody}</Text>
        </View>
      )}
    </TypingScroll>
  );
}

/**
 * Lets the reader correct the minutes one by one. Each button knows beforehand which value it
 * leads to, held between 1 and `most`. A child who read for 12 measured minutes can go down to 11
 * and back up, but at 12 the plus leads to 12 again and is disabled. An adult at 12 can go on to
 * 13, and so on up to 600.
 */
function MinutesCard() {
  const s = useStyles();
  const { t, access, minutes, measured, setMinutes } = useSession();
  const { coread } = t;
  const { isChild } = access;
  const most = isChild ? measured : MOST_MINUTES;
  const steps = [
    { sign: '−', Icon: IconMinus, to: Math.max(1, minutes - 1) },
    { sign: '＋', Icon: IconPlus, to: Math.min(most, minutes + 1) },
  ];
  // The names rely on the order of `steps`: minus first, then plus. A button whose target equals
  // the present minutes has reached its limit, so the same comparison both disables and dims it.
  // The icons have no text, so the label for screen readers is made of the sign and the unit. With
  // hitSlop, the 40 wide button reacts to touches over a width of 52.
  const [less, more] = steps.map(({ sign, Icon, to }) => (
    <Pressable
      key={sign}
      accessibilityRole="button"
      accessibilityLabel={`${sign} ${coread.minutesUnit}`}
      disabled={to === minutes}
      hitSlop={6}
      onPress={() => setMinutes(to)}
      style={({ pressed }) => [s.step, pressed && s.pressed, to === minutes && s.dimmed]}
    >
      <Icon size={20} strokeWidth={2.4} color={ON_DARK.ink} />
    </Pressable>
  ));
  return (
    <View>
      <View style={[s.card, s.row]}>
        <Text style={s.label}>{coread.readFor}</Text>
        <View style={s.minutes}>
          {less}
          <Text accessibilityLiveRegion="polite" style={s.number}>
            {minutes}
            <Text style={s.unit}>{` ${coread.minutesUnit}`}</Text>
          </Text>
          {more}
        </View>
      </View>
      {isChild && <Text style={[s.hint, s.below]}>{coread.minutesCapChild}</Text>}
    </View>
  );
}

/**
 * Takes the page that the reader has reached, which may stay empty. The draft holds it as text, so
 * that '' means no answer and is not mistaken for page 0.
 */
function PageCard({ closing: { draft, change } }: { closing: Closing }) {
  const s = useStyles();
  const { coread } = useSession().t;
  // What is typed goes through digitsIn, with 4 as its second argument, before it is used as the
  // page. The result is spread into the input after the fixed props, so a prop of the same name
  // given here would win over those above it.
  const typed = useTypedDigits(
    draft.page,
    (text) => digitsIn(text, 4),
    (page) => change({ page }),
  );
  return (
    <View style={[s.card, s.row]}>
      <Text style={s.label}>{coread.pageBefore}</Text>
      <TextInput
        accessibilityLabel={coread.pageBefore}
        allowFontScaling={false}
        keyboardType="number-pad"
        returnKeyType="done"
        placeholder="—"
        placeholderTextColor={ON_DARK.ink3}
        {...typed}
        style={[s.page, !!draft.page && s.filled]}
      />
      {!!coread.pageAfter && <Text style={s.label}>{coread.pageAfter}</Text>}
      <Text style={[s.hint, s.end]}>{coread.optional}</Text>
    </View>
  );
}

/**
 * Says whether the book was read together or alone, and may be left unanswered. Tapping the chosen
 * segment takes the answer back: with 'solo' chosen, 'solo' gives null, while 'together' replaces
 * it.
 */
function ModeCard() {
  const s = useStyles();
  const { t, mode, setMode } = useSession();
  const { coread } = t;
  return (
    <View style={[s.card, s.row, s.apart]}>
      <Text style={s.label}>{coread.modeLabel}</Text>
      <Segments
        dark
        label={coread.modeLabel}
        of={[
          { value: 'together', label: coread.modeTogether },
          { value: 'solo', label: coread.modeSolo },
        ]}
        chosen={mode}
        onPress={(next) => setMode(next === mode ? null : next)}
      />
    </View>
  );
}

/**
 * Stands in the place of ModeCard when a child closes the reading. The question about the feeling
 * is there only while the switch is on. Turning it off passes on `finished` alone, so this card
 * does not clear the feeling itself.
 */
function FinishedCard({ closing: { draft, change } }: { closing: Closing }) {
  const s = useStyles();
  const { finishedLabel } = useSession().t.planPage.school;
  return (
    <>
      <View style={[s.card, s.row, s.apart]}>
        <Text style={s.label}>{finishedLabel}</Text>
        <Switch
          onDark
          accessibilityLabel={finishedLabel}
          value={draft.finished}
          onValueChange={(finished) => change({ finished })}
        />
      </View>
      {draft.finished && (
        <View style={s.feeling}>
          <ChildFeelCard {...draft.feeling} onChange={(feeling) => change({ feeling })} />
        </View>
      )}
    </>
  );
}

/** The first two badges that this reading brings. */
function BadgeCard({ closing: { preview } }: { closing: Closing }) {
  const s = useStyles();
  const { t } = useSession();
  // Counts taps. Each tap gives the badges a new replayKey.
  const [turn, setTurn] = useState(0);
  // Has to stay below the hooks: React needs them to run in the same order at every render, and
  // the preview may come or go between two renders.
  if (!preview) return null;
  // The texts are made from all the fresh badges, though no more than two are drawn. The first has
  // a delay of 0, the second of 80 and a negative margin that lays it partly over the first.
  const { title, sub } = achievementCopy(t, preview.fresh, preview.state);
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={`${title}. ${sub}`}
      onPress={() => setTurn(turn + 1)}
      style={[s.card, s.row]}
    >
      <View style={s.badges}>
        {preview.fresh.slice(0, 2).map(({ id, key, tier }, at) => (
          <View key={id} style={at > 0 && s.over}>
            <PopBadge art={artKey(key, tier)} size={56} delay={80 * at} replayKey={turn} />
          </View>
        ))}
      </View>
      <View style={s.badgeTexts}>
        <Text numberOfLines={2} style={s.title}>
          {title}
        </Text>
        <Text numberOfLines={2} style={s.text}>
          {sub}
        </Text>
      </View>
    </Pressable>
  );
}

function NoteCard({ closing: { draft, change } }: { closing: Closing }) {
  const s = useStyles();
  const { t, uiLang, access, child, children } = useSession();
  const { notePh, notePhChild, notePhNoChild } = t.coread;
  const { isChild } = access;
  // A child's own wording comes first, whether or not a child is chosen in the session. For an
  // adult it depends on that choice.
  const hint = isChild ? notePhChild : child ? notePh : notePhNoChild;
  // The choice of audience appears once the note has more than white space: for '  ' it stays
  // hidden, for ' a' it shows. The draft keeps the text as typed, since trimming it here would
  // swallow the space before the next word. Whether to share the note is asked of a child only.
  return (
    <View style={s.note}>
      <TextField
        dark
        multiline
        label={hint}
        placeholder={hint}
        maxLength={Limits.familyNote}
        value={draft.note}
        onChangeText={(note) => change({ note })}
      />
      {!!draft.note.trim() && (
        <>
          <NoteAudience
            dark
            uiLang={uiLang}
            kids={children}
            value={draft.noteChildId}
            onChange={(noteChildId) => change({ noteChildId })}
          />
          {isChild && (
            <NoteVisibility
              dark
              uiLang={uiLang}
              value={draft.shareNote}
              onChange={(shareNote) => change({ shareNote })}
            />
          )}
        </>
      )}
    </View>
  );
}

/**
 * The cards take their colours from ON_DARK, whatever the theme. Only the accent of the page field
 * and the surface under ChildFeelCard come from the theme's `c`. Tabular figures and a minimum
 * width keep the step buttons from shifting while the minutes change, as from 9 to 10.
 */
const useStyles = themedStyles((c) => ({
  content: { ...Column, paddingTop: 6, gap: 12 },
  sub: {
    marginBottom: 4,
    fontFamily: Font.semibold,
    fontSize: 18,
    lineHeight: 26,
    color: ON_DARK.ink,
  },
  card: { padding: 16, gap: 6, borderRadius: Radius.card, backgroundColor: ON_DARK.fill },
  row: { flexDirection: 'row', alignItems: 'center', gap: 12 },
  apart: { justifyContent: 'space-between' },
  label: { fontFamily: Font.medium, fontSize: 15, lineHeight: 21, color: ON_DARK.ink2 },
  hint: { fontFamily: Font.regular, fontSize: 13, lineHeight: 19, color: ON_DARK.ink3 },
  end: { marginLeft: 'auto' },
  below: { marginTop: 8, marginLeft: 16 },
  minutes: {
    flex: 1,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'flex-end',
    gap: 12,
  },
  step: {
    width: 40,
    height: 40,
    borderRadius: 20,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: ON_DARK.fill,
  },
  pressed: { backgroundColor: ON_DARK.pressed },
  dimmed: { opacity: 0.4 },
  number: {
    minWidth: 84,
    fontFamily: Font.bold,
    fontSize: 34,
    lineHeight: 42,
    fontVariant: ['tabular-nums'],
    color: ON_DARK.ink,
    textAlign: 'center',
  },
  unit: { fontFamily: Font.medium, fontSize: 14, color: ON_DARK.ink3 },
  page: {
    width: 76,
    height: 44,
    borderRadius: Radius.inner,
    outlineColor: c.accent,
    backgroundColor: ON_DARK.fill,
    textAlign: 'center',
    fontFamily: Font.semibold,
    fontSize: 18,
    color: ON_DARK.ink,
  },
  filled: { backgroundColor: c.accent, color: c.onAccent },
  feeling: { padding: 16, borderRadius: Radius.card, backgroundColor: c.surface },
  badges: { flexDirection: 'row' },
  over: { marginLeft: -14 },
  badgeTexts: { flex: 1, gap: 3 },
  title: { fontFamily: Font.semibold, fontSize: 16, lineHeight: 22, color: ON_DARK.ink },
  text: { fontFamily: Font.regular, fontSize: 14, lineHeight: 21, color: ON_DARK.ink2 },
  note: { gap: 16 },
}));

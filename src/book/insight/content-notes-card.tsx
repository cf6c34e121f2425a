/*
 * Shows what is known about a book's content: a verdict in the head, the notes or a word on their
 * absence in the middle, and a way to add one below. The card does not read the book page; the
 * evaluation comes in as a prop and the actions as optional callbacks, whose absence hides or
 * disables their controls. The same content_notes value feeds both the verdict in the head and the
 * choice in Body. State is limited to the help sheet and the one note that is unfolded.
 */
import { useState } from 'react';
import { ActivityIndicator, Pressable, View } from 'react-native';

import { type BookInsight, type ContentNote } from '@/lib/insight';
import { verdictFor } from '@/plan/content/verdict';
import { Card } from '@/ui/card';
import { IconCamera, IconHelp, IconPlus } from '@/ui/icons';
import { type GlyphName, MIcon } from '@/ui/symbols';
import { Text } from '@/ui/text';
import { Font, Radius, themedStyles, useColors, wash } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

import { isThin } from '../page/is-thin';
import { ContentHelpSheet } from './content-help-sheet';

/**
 * An undefined callback is how the caller withholds an action, so there is no separate flag for
 * permissions.
 */
interface ContentNotesCardProps {
  insight: BookInsight;
  /** The service is looking for notes. */
  supplementing: boolean;
  /**
   * Offered only while the evaluation has no list of notes and is not thin.
   */
  onSupplement?: () => void;
  onReport?: () => void;
  /**
   * Used only for a thin evaluation without a list of notes.
   */
  onShootPages?: () => void;
  /**
   * This alone is enough to show the row about page photos, with a spinner and no press.
   */
  readingPages?: boolean;
}

/** What parents may want to know of a book's content before they read it to a child. */
export function ContentNotesCard(props: ContentNotesCardProps) {
  const { insight, onReport } = props;
  const s = useStyles();
  const c = useColors();
  const { contentNotes: t } = useStrings();
  const [helps, setHelps] = useState(false);
  const notes = insight.content_notes;
  // The head knows only 'notify' and 'clear'; with any other result it shows no dot and no status.
  const verdict = verdictFor(notes);
  // notes! relies on verdictFor giving 'notify' only when there is a list, so a change there must
  // keep to that. The caption gives way once there is something to warn of. onReport goes both to
  // the link at the foot and to the help sheet, so without it neither leads to a new note.
  return (
    <Card style={s.card}>
      <View style={s.head}>
        <Pressable
          accessibilityRole="button"
          hitSlop={8}
          onPress={() => setHelps(true)}
          style={s.titled}
        >
          <Text accessibilityRole="header" style={s.title}>
            {t.title}
          </Text>
          <IconHelp size={15} color={c.ink3} />
        </Pressable>
        {verdict === 'notify' && (
          <>
            <View style={[s.dot, s.redDot]} />
            <Text style={[s.status, s.red]}>{t.verdict.notify(notes!.length)}</Text>
          </>
        )}
        {verdict === 'clear' && (
          <>
            <View style={s.dot} />
            <Text style={s.status}>{t.verdict.clear}</Text>
          </>
        )}
      </View>
      {verdict !== 'notify' && <Text style={s.caption}>{t.caption}</Text>}
      <Body {...props} />
      {onReport && (
        <Pressable accessibilityRole="button" hitSlop={8} onPress={onReport} style={s.add}>
          <IconPlus size={14} strokeWidth={2.2} color={c.accentText} />
          <Text style={s.addText}>{t.addLink}</Text>
        </Pressable>
      )}
      <ContentHelpSheet visible={helps} onClose={() => setHelps(false)} onReport={onReport} />
    </Card>
  );
}

/**
 * Decides in three steps: a list of notes, even an empty one, settles it; a thin evaluation asks
 * for page photos; what is left says that nothing is known and may offer a search.
 */
function Body(props: ContentNotesCardProps) {
  const { insight, supplementing, onSupplement, onShootPages, readingPages = false } = props;
  const s = useStyles();
  const c = useColors();
  const { contentNotes: t } = useStrings();
  const notes = insight.content_notes;
  const thin = isThin(insight);
  // An empty list and no list are different answers. [] gives a plain sentence, worded differently
  // when the evidence came from pages, while null or undefined falls through to the unknown states
  // below.
  if (notes) {
    if (notes.length > 0) return <Notes notes={notes} />;
    return (
      <Text style={s.text}>{insight.evidence_level === 'pages' ? t.clearPages : t.clear}</Text>
    );
  }
  if (thin && (onShootPages || readingPages)) {
    // The whole row is the button. If there is a callback and readingPages is true as well,
    // reading wins: the row is disabled, shows the spinner and drops its arrow, so photographing
    // cannot be started again from here.
    return (
      <Pressable
        accessibilityRole="button"
        disabled={readingPages || !onShootPages}
        onPress={onShootPages}
        style={({ pressed }) => [s.dashed, pressed && s.pressed]}
      >
        <View style={s.square}>
          {readingPages ? (
            <ActivityIndicator size="small" color={c.accentText} />
          ) : (
            <IconCamera size={18} color={c.accentText} />
          )}
        </View>
        <View style={s.texts}>
          <Text style={s.small}>{t.unknownThin}</Text>
          <Text style={[s.do, readingPages && s.quiet]}>
            {readingPages ? t.thinReading : t.thinShoot}
          </Text>
        </View>
        {!readingPages && <MIcon name="chevronRight" size={18} color={c.chevron} />}
      </Pressable>
    );
  }
  // A thin evaluation also ends up here when photos are not on offer; it then gets the thin
  // wording and no search. While supplementing, the button keeps its place but is dimmed and
  // disabled, so a second press cannot start another search.
  return (
    <View style={s.dashed}>
      <View style={s.ring} />
      <Text style={[s.text, s.texts]}>{thin ? t.unknownThin : t.unknown}</Text>
      {onSupplement && !thin && (
        <Pressable
          accessibilityRole="button"
          hitSlop={8}
          disabled={supplementing}
          onPress={onSupplement}
        >
          <Text style={[s.do, supplementing && s.waiting]}>
            {supplementing ? t.supplementing : t.supplement}
          </Text>
        </Pressable>
      )}
    </View>
  );
}

/**
 * The keys are values of a note's how. A note with another value, or with none, gets the 'error'
 * glyph.
 */
const GLYPHS: Record<string, GlyphName> = { illustrated: 'image', text_only: 'notes' };

function Notes({ notes }: { notes: ContentNote[] }) {
  const s = useStyles();
  const c = useColors();
  const t = useStrings();
  // The first note starts unfolded, so one piece of evidence shows without a press. null means
  // that all are folded.
  const [open, setOpen] = useState<number | null>(0);
  return (
    <View style={s.notes}>
      {notes.map(({ tag, how, scope, where, evidence, source }, at) => {
        // Notes are told apart by position, not by tag, so two notes with the same tag unfold
        // separately. If the list changes while it is shown, the open position stays, not the open
        // note.
        const isOpen = at === open;
        // how and scope may each be absent. filter drops the gaps, so the separator stands only
        // between two real parts, and an empty meta leaves out its line.
        const meta = [how && t.contentHow[how], scope && t.contentScope[scope]].filter(Boolean);
        return (
          <View key={at} style={s.note}>
            <Pressable
              accessibilityRole="button"
              aria-expanded={isOpen}
              onPress={() => setOpen(isOpen ? null : at)}
              style={s.noteHead}
            >
              <MIcon name={GLYPHS[how ?? ''] ?? 'error'} size={19} color={c.danger} />
              <View style={s.texts}>
                <Text style={s.tag}>{t.contentTags[tag]}</Text>
                {meta.length > 0 && <Text style={s.small}>{meta.join(' · ')}</Text>}
              </View>
              <MIcon name={isOpen ? 'expandMore' : 'chevronRight'} size={18} color={c.chevron} />
            </Pressable>
            {isOpen && (
              <View style={s.detail}>
                {!!where && <Text style={s.where}>{where}</Text>}
                <Text style={s.text}>{evidence}</Text>
                <Text style={s.small}>
                  {t.contentNotes.from(t.contentNotes.sourceLabel[source])}
                </Text>
              </View>
            )}
          </View>
        );
      })}
    </View>
  );
}

/**
 * texts takes the free width, which pushes the arrow or the search button to the right edge of its
 * row. ring is an outline where dot is filled, which sets the unknown state apart from a verdict.
 */
const useStyles = themedStyles((c) => ({
  card: { gap: 10 },
  head: { flexDirection: 'row', alignItems: 'center', gap: 6 },
  titled: { flex: 1, flexDirection: 'row', alignItems: 'center', gap: 5 },
  title: { fontFamily: Font.bold, fontSize: 17, lineHeight: 24, color: c.ink },
  dot: { width: 8, height: 8, borderRadius: 4, backgroundColor: c.dotOff },
  redDot: { backgroundColor: c.danger },
  status: { fontFamily: Font.medium, fontSize: 13, lineHeight: 18, color: c.ink3 },
  red: { color: c.danger },
  caption: { fontFamily: Font.regular, fontSize: 12.5, lineHeight: 18, color: c.ink3 },
  text: { fontFamily: Font.regular, fontSize: 13.5, lineHeight: 21, color: c.ink2 },
  small: { fontFamily: Font.regular, fontSize: 12, lineHeight: 17, color: c.ink3 },
  dashed: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    padding: 12,
    borderRadius: Radius.inner,
    borderWidth: 1,
    borderStyle: 'dashed',
    borderColor: wash(c, 0.22),
  },
  pressed: { opacity: 0.6 },
  square: {
    width: 36,
    height: 36,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 11,
    backgroundColor: c.tint,
  },
  texts: { flex: 1, gap: 1 },
  do: { fontFamily: Font.semibold, fontSize: 13, lineHeight: 19, color: c.accentText },
  quiet: { color: c.ink3 },
  waiting: { opacity: 0.5 },
  ring: { width: 9, height: 9, borderRadius: 5, borderWidth: 1.5, borderColor: c.dotOff },
  add: { alignSelf: 'flex-start', flexDirection: 'row', alignItems: 'center', gap: 5 },
  addText: { fontFamily: Font.semibold, fontSize: 13, lineHeight: 18, color: c.accentText },
  notes: { gap: 8 },
  note: { borderRadius: Radius.inner, backgroundColor: c.dangerTint },
  noteHead: {
    minHeight: 48,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    paddingVertical: 8,
    paddingHorizontal: 12,
  },
  tag: { fontFamily: Font.semibold, fontSize: 14, lineHeight: 20, color: c.ink },
  detail: {
    gap: 4,
    marginHorizontal: 12,
    paddingTop: 10,
    paddingBottom: 12,
    borderTopWidth: 1,
    borderTopColor: c.line,
  },
  where: { fontFamily: Font.bold, fontSize: 13.5, lineHeight: 20, color: c.ink },
}));

/*
 * Shows a full-page question about one reading and hands the answer to its owner. OpenSheet holds
 * the draft, which the options, the reason chips and the note change, while the capsule at the
 * bottom skips or submits it. The page starts folded unless there is an earlier feeling; once
 * unfolded, the capsule submits instead of skipping. Submitting first lets the split capsule close
 * and only then calls onSubmit. The sheet never closes itself: the owner has to take it away, or
 * leave it open so that an error can appear on the button.
 */
import { type RefObject, useEffect, useRef, useState } from 'react';
import { Pressable, ScrollView, StyleSheet, TextInput, View } from 'react-native';
import Animated, { useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { useMyAccess } from '@/api/access';
import { Limits } from '@/constants/limits';
import { useLatest } from '@/lib/use-latest';
import { type Reaction, type ReadingFeedback } from '@/store/reactions';
import { strings, type UiStrings } from '@/strings';
import {
  CapsuleButton,
  CapsuleSplit,
  FADE_IN_MS,
  FloatingCapsule,
  FloatingCapsuleInset,
  liftEasing,
  SPLIT_LEAVE_MS,
} from '@/ui/capsule';
import { IconCheck } from '@/ui/icons';
import { useOverlayLock } from '@/ui/overlay';
import { useNoticeButton, useNoticeLine, useSheetNotice } from '@/ui/sheet/sheet-capsule';
import { MIcon } from '@/ui/symbols';
import { Text } from '@/ui/text';
import { Column, Font, Radius, themedStyles, useColors } from '@/ui/theme';
import { useKeyboardHeight } from '@/ui/use-keyboard-height';
import { WindowLayer } from '@/ui/window-layer';

import { ReactionOptions, ReasonChips } from './choices';
import { CHILD_TAG_SETS } from './texts';

/**
 * Serves both as the draft and as what onSubmit receives. It has no read_at, since nothing on the
 * sheet sets one.
 */
export type ReactionAnswer = Omit<ReadingFeedback, 'read_at'>;

interface ReactionSheetProps {
  /**
   * When this turns false the open sheet is unmounted, and its draft is gone.
   */
  visible: boolean;
  uiLang: string;
  /**
   * Without a title the whole head of the page is left out, and the subtitle with it.
   */
  title?: string | null;
  subtitle?: string | null;
  /**
   * Used only in the question to a parent; a child is asked without a name.
   */
  childName?: string | null;
  /** The earlier answer about this reading, if there is one. */
  initial?: ReactionAnswer | null;
  /**
   * Called SPLIT_LEAVE_MS after the tap, and again for a new attempt if the sheet has stayed open.
   * The reaction may be null, as the reasons can be unfolded without one.
   */
  onSubmit: (feedback: ReactionAnswer) => void;
  /**
   * Called by the capsule and by the back action, but not while an answer is on its way.
   */
  onSkip: () => void;
}

/** How long to wait until the keyboard has taken its room. */
const REVEAL_MS = 280;

/** Asks how the child liked the book. The reasons may be left out. */
export const ReactionSheet = ({ visible, ...props }: ReactionSheetProps) =>
  // If the earlier answer changes, the sheet starts over with it.
  visible && <OpenSheet key={JSON.stringify(props.initial ?? null)} {...props} />;

/**
 * The earlier answer is read only when this mounts, which is why its JSON is the key: other
 * content mounts a new sheet, while a new object with equal content keeps the draft.
 */
function OpenSheet(props: Omit<ReactionSheetProps, 'visible'>) {
  const { uiLang, title, subtitle, initial, onSkip } = props;
  const t = strings(uiLang);
  const s = useStyles();
  const c = useColors();
  const insets = useSafeAreaInsets();
  // Part of the bottom padding, next to the safe area and the capsule, so that the end of the page
  // can be scrolled clear of all three.
  const keyboard = useKeyboardHeight();
  const { isChild } = useMyAccess();
  // Can be constantly true, because a hidden sheet isn't mounted.
  useOverlayLock(true);

  // A missing note becomes '' for the text field; submit turns an empty one back into null.
  const [answer, setAnswer] = useState<ReactionAnswer>({
    reaction: initial?.reaction ?? null,
    rating: initial?.rating ?? null,
    reason_tags: initial?.reason_tags ?? [],
    reason_text: initial?.reason_text ?? '',
  });
  // Only ever goes from false to true, so the question and the skip button don't come back while
  // the sheet is open.
  const [expanded, setExpanded] = useState(!!initial?.reaction);
  // The answer that waits for the capsule to close, or null while the buttons may be used.
  const [submitted, setSubmitted] = useState<ReactionAnswer | null>(null);
  // Lets the timer call the onSubmit of the latest render. With the props themselves as a
  // dependency, each render of the owner would start the wait again.
  const latest = useLatest(props);
  useEffect(() => {
    if (!submitted) return;
    const timer = setTimeout(() => {
      latest.current.onSubmit(submitted);
      // If the answer can't be saved, the sheet stays, and its buttons have to work again.
      setSubmitted(null);
    }, SPLIT_LEAVE_MS);
    return () => clearTimeout(timer);
  }, [submitted, latest]);

  // Copies the draft, so typing during the wait no longer changes what is sent. Each tap makes a
  // new object, so a second tap restarts the timer and onSubmit is still called once. A note of '
  // ' is trimmed to '' and sent as null.
  const submit = () => setSubmitted({ ...answer, reason_text: answer.reason_text?.trim() || null });
  const skip = () => {
    if (!submitted) onSkip();
  };
  // Unlike on ChildFeelCard, tapping the chosen feeling again keeps it. A child with 'loved' and
  // ['story'] who taps 'neutral' is left with []; a parent keeps the tags, since the parents' list
  // is the same for each feeling.
  const choose = (reaction: Reaction) => {
    // For a child, each feeling has reasons of its own, so the chosen ones are dropped.
    const fresh = isChild && reaction !== answer.reaction;
    setAnswer({ ...answer, reaction, reason_tags: fresh ? [] : answer.reason_tags });
    setExpanded(true);
  };

  const scroll = useRef<ScrollView>(null);
  const note = useRevealNote(scroll, keyboard);
  const fade = useFadeIn();
  return (
    <WindowLayer onBack={skip} open>
      <Animated.View style={[s.page, fade]}>
        <ScrollView
          ref={scroll}
          onContentSizeChange={note.follow}
          keyboardShouldPersistTaps="handled"
          showsVerticalScrollIndicator={false}
          contentContainerStyle={[
            s.content,
            {
              paddingTop: insets.top + 36,
              paddingBottom: keyboard + insets.bottom + FloatingCapsuleInset + 24,
            },
          ]}
        >
          {!!title && <Hero title={title} subtitle={subtitle} small={expanded} />}
          <View style={s.card}>
            {!expanded && <Question t={t} isChild={isChild} childName={props.childName} />}
            <ReactionOptions t={t} isChild={isChild} chosen={answer.reaction} onPress={choose} />
            {expanded ? (
              <Reasons
                t={t}
                isChild={isChild}
                answer={answer}
                change={setAnswer}
                onNoteFocus={note.setFocused}
              />
            ) : (
              <Pressable
                accessibilityRole="button"
                onPress={() => setExpanded(true)}
                style={s.expand}
              >
                <Text style={s.expandText}>{t.reaction.expand}</Text>
                <MIcon name="expandMore" size={18} color={c.accentText} />
              </Pressable>
            )}
          </View>
          <Text style={s.privacy}>{t.reaction.privacy}</Text>
        </ScrollView>
        <AnswerCapsule
          t={t}
          expanded={expanded}
          submitted={!!submitted}
          onSkip={skip}
          onSubmit={submit}
        />
      </Animated.View>
    </WindowLayer>
  );
}

/**
 * Runs once per mount, from 0 to 1, so a sheet that starts over with another earlier answer fades
 * in again.
 */
function useFadeIn() {
  const shown = useSharedValue(0);
  useEffect(() => shown.set(withTiming(1, { duration: FADE_IN_MS, easing: liftEasing })), [shown]);
  return useAnimatedStyle(() => ({ opacity: shown.get() }));
}

/** The note is the last thing on the page: while it has the focus, the end is shown. */
function useRevealNote(scroll: RefObject<ScrollView | null>, keyboard: number) {
  // Besides the focus, the keyboard height restarts the timer. The page thus scrolls REVEAL_MS
  // after the last change of height, when the bottom padding has already grown.
  const [focused, setFocused] = useState(false);
  useEffect(() => {
    if (!focused) return;
    const timer = setTimeout(() => scroll.current?.scrollToEnd(), REVEAL_MS);
    return () => clearTimeout(timer);
  }, [focused, keyboard, scroll]);
  return {
    setFocused,
    /** Call it when the text of the note has got another line. */
    follow: () => void (focused && scroll.current?.scrollToEnd()),
  };
}

function Hero({
  title,
  subtitle,
  small,
}: {
  title: string;
  subtitle?: string | null;
  /**
   * True once the reasons are unfolded: the head shrinks and drops its subtitle to make room for
   * them.
   */
  small: boolean;
}) {
  const s = useStyles();
  const { onAccent } = useColors();
  return (
    <View style={s.hero}>
      <View style={[s.badge, small && s.smallBadge]}>
        <IconCheck size={small ? 20 : 34} strokeWidth={2.6} color={onAccent} />
      </View>
      <Text accessibilityRole="header" style={[s.title, small && s.smallTitle]}>
        {title}
      </Text>
      {!!subtitle && !small && (
        <Text numberOfLines={2} style={s.subtitle}>
          {subtitle}
        </Text>
      )}
    </View>
  );
}

interface AskedProps {
  t: UiStrings;
  isChild: boolean;
}

function Question({ t, isChild, childName }: AskedProps & { childName?: string | null }) {
  const s = useStyles();
  const { askTitle, askTitleSelf, askSub, askSubSelf } = t.reaction;
  return (
    <View style={s.question}>
      <Text style={s.ask}>{isChild ? askTitleSelf : askTitle(childName)}</Text>
      <Text style={s.askSub}>{isChild ? askSubSelf : askSub}</Text>
    </View>
  );
}

interface ReasonsProps extends AskedProps {
  answer: ReactionAnswer;
  /**
   * Replaces the whole draft, so each handler has to spread the present answer around the field
   * that it changes.
   */
  change: (answer: ReactionAnswer) => void;
  onNoteFocus: (focused: boolean) => void;
}

function Reasons({ t, isChild, answer, change, onNoteFocus }: ReasonsProps) {
  const s = useStyles();
  const c = useColors();
  const { reaction, reason_tags: chosen } = answer;
  // A child can unfold the reasons before choosing a feeling. The list is then empty and no chips
  // are drawn until one is chosen, whereas parents see all of theirs at once.
  const childTags = reaction ? CHILD_TAG_SETS[reaction] : [];
  return (
    <View style={s.reasons}>
      <View style={s.why}>
        <Text style={s.whyLabel}>{t.reaction.whyLabel}</Text>
        <Text style={s.whyHint}>{t.reaction.whyMulti}</Text>
      </View>
      <ReasonChips
        t={t}
        isChild={isChild}
        tags={isChild ? childTags : Object.keys(t.reactionTags)}
        chosen={chosen}
        onChange={(tags) => change({ ...answer, reason_tags: tags })}
      />
      <TextInput
        accessibilityLabel={t.reaction.notePh}
        allowFontScaling={false}
        multiline
        submitBehavior="blurAndSubmit"
        returnKeyType="done"
        maxLength={Limits.reactionNote}
        placeholder={t.reaction.notePh}
        placeholderTextColor={c.ink4}
        value={answer.reason_text ?? ''}
        onChangeText={(text) => change({ ...answer, reason_text: text })}
        onFocus={() => onNoteFocus(true)}
        onBlur={() => onNoteFocus(false)}
        style={s.note}
      />
    </View>
  );
}

interface AnswerCapsuleProps {
  t: UiStrings;
  expanded: boolean;
  submitted: boolean;
  onSkip: () => void;
  onSubmit: () => void;
}

function AnswerCapsule({ t, expanded, submitted, onSkip, onSubmit }: AnswerCapsuleProps) {
  const { done, skip, skipRating } = t.reaction;
  // The label that the button last reported through onSettled; null before the first report.
  const [said, setSaid] = useState<string | null>(null);
  const news = useSheetNotice(true);
  // Only an error is shown here, since it says why the answer wasn't saved. Other notices can wait.
  const failure = news?.tone === 'error' ? news : null;
  const line = useNoticeLine(failure, said, true);
  // The second half, for leaving without an answer, appears only when the button has settled on
  // "done" or shows an error. While the label still changes from "skip" there is no split, and
  // submitting joins the halves again. Folded, the button itself skips, so a second half would do
  // the same.
  const splits = expanded && !submitted && (!!failure || said === done);
  const label = expanded ? done : skip;
  // These props are spread last on the button, so they win over any of the same name that are set
  // before them.
  const button = useNoticeButton(failure, { label, onPress: expanded ? onSubmit : onSkip });
  return (
    <FloatingCapsule>
      <CapsuleSplit
        tone={expanded ? 'accent' : 'light'}
        dismiss={splits ? { label: skipRating, onPress: onSkip } : null}
      >
        <CapsuleButton
          tone={expanded ? 'accent' : 'light'}
          icon={failure ? 'notice-error' : expanded ? 'check' : null}
          label={line ?? label}
          onSettled={setSaid}
          {...button}
        />
      </CapsuleSplit>
    </FloatingCapsule>
  );
}

/**
 * The small variants stand after the full ones in the style arrays and override only what they
 * name; each badge radius is half its width (36 of 72, 20 of 40). In content, flexGrow with
 * centring puts a short page in the middle, while a taller one simply scrolls.
 */
const useStyles = themedStyles((c, shadows) => ({
  page: { ...StyleSheet.absoluteFill, backgroundColor: c.ground },
  content: { ...Column, flexGrow: 1, justifyContent: 'center', gap: 18 },
  hero: { alignItems: 'center', gap: 10 },
  badge: {
    width: 72,
    height: 72,
    borderRadius: 36,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: c.accent,
  },
  smallBadge: { width: 40, height: 40, borderRadius: 20 },
  title: {
    fontFamily: Font.bold,
    fontSize: 24,
    lineHeight: 32,
    color: c.ink,
    textAlign: 'center',
  },
  smallTitle: { fontSize: 17, lineHeight: 23 },
  subtitle: {
    fontFamily: Font.regular,
    fontSize: 14,
    lineHeight: 20,
    color: c.ink3,
    textAlign: 'center',
  },
  card: {
    padding: 18,
    gap: 16,
    borderRadius: Radius.cardLg,
    backgroundColor: c.surface,
    ...shadows.card,
  },
  question: { gap: 4 },
  ask: { fontFamily: Font.bold, fontSize: 18, lineHeight: 25, color: c.ink, textAlign: 'center' },
  askSub: {
    fontFamily: Font.regular,
    fontSize: 13,
    lineHeight: 19,
    color: c.ink3,
    textAlign: 'center',
  },
  expand: {
    minHeight: 32,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 2,
  },
  expandText: { fontFamily: Font.medium, fontSize: 14, lineHeight: 20, color: c.accentText },
  reasons: { gap: 12, paddingTop: 16, borderTopWidth: 1, borderTopColor: c.line },
  why: { flexDirection: 'row', alignItems: 'baseline', gap: 8 },
  whyLabel: { fontFamily: Font.semibold, fontSize: 15, lineHeight: 20, color: c.ink },
  whyHint: { fontFamily: Font.regular, fontSize: 12, lineHeight: 17, color: c.ink3 },
  note: {
    minHeight: 76,
    padding: 14,
    borderRadius: Radius.inner,
    borderWidth: 1,
    borderColor: c.hairline,
    outlineColor: c.accent,
    backgroundColor: c.ground,
    textAlignVertical: 'top',
    fontFamily: Font.regular,
    fontSize: 15,
    lineHeight: 21,
    color: c.ink,
  },
  privacy: {
    paddingHorizontal: 12,
    fontFamily: Font.regular,
    fontSize: 12,
    lineHeight: 17,
    color: c.ink3,
    textAlign: 'center',
  },
}));

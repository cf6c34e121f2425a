/*
 * Shows one word, either to read or as a form to correct it, together with the ways to look it up,
 * delete it and leave. The row comes from the local store: undefined while it loads, null when
 * there is no such word. Whether `edit.form` is set decides the title, the content, the page
 * action and what the back button does. Two hooks below do the rest: one finds the book for the
 * subtitle and the way out, the other starts a lookup when the word calls for one.
 */
import { useLocalSearchParams } from 'expo-router';
import { useEffect, useRef, useState } from 'react';
import { Pressable, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { getCurrentChild } from '@/api/current-child';
import { useHandler } from '@/lib/use-handler';
import { useAction } from '@/lib/use-action';
import { useLoad } from '@/lib/use-load';
import { StatusBar } from '@/platform/status-bar';
import { useTip } from '@/ui/use-tip';
import { getBook } from '@/store/books';
import { useLocalLoad } from '@/store/use-local-load';
import { deleteFamilyVocab, getFamilyVocab, type VocabWord } from '@/store/vocabulary';
import { shownTitle } from '@/strings/shown-title';
import { sync } from '@/sync';
import { useBookId } from '@/sync/use-book-id';
import { SPLIT_LEAVE_MS } from '@/ui/capsule';
import { IconChevronLeft, IconDots } from '@/ui/icons';
import { leavePageOr } from '@/ui/leave-page';
import { PageLoading } from '@/ui/page-loading';
import { isSure } from '@/ui/questions';
import { Text } from '@/ui/text';
import { Column, Font, ON_DARK, Radius, themedStyles, useColors, WHITE } from '@/ui/theme';
import { TypingScroll } from '@/ui/typing-scroll';
import { useBackButton } from '@/ui/use-back-button';
import { useColumn } from '@/ui/use-column';
import { usePageAction } from '@/ui/use-page-action';
import { useStrings, useUiLang } from '@/ui/use-strings';

import { explainWord } from './explain-word';
import { needsLookup } from './senses';
import { useWordEdit } from './use-word-edit';
import { WordForm } from './word-form';
import { WordMenu } from './word-menu';
import { WordView } from './word-view';

const CAPSULE_ROOM = 150;

/** One word that the family marked while reading. */
export function WordScreen() {
  const { id } = useLocalSearchParams<{ id: string }>();
  // The key makes React build a new `OneWord` for another id, so an open form, a warning or a
  // running lookup never carries over to the next word.
  return <OneWord key={id} id={id} />;
}

function OneWord({ id }: { id: string }) {
  const s = useStyles();
  const { immersive } = useColors();
  const { top } = useSafeAreaInsets();
  const { margin } = useColumn();
  const { common, coread: t, menuMore } = useStrings();
  const { data } = useLocalLoad(() => getFamilyVocab(id), id);
  const { tip: warning, showTip: warn } = useTip();
  const edit = useWordEdit(data ?? null, warn);
  // What the user is typing stays, even if the other parent has just deleted the word.
  const word = edit.form && !data ? edit.form.from : data;
  // Gets `word` and not `data`, so that the book is still known, and `leave` can return to it,
  // while the form of a deleted word is open.
  const { subtitle, leave } = useSurroundings(word);
  const meaning = useMeaning(word);
  const [menu, setMenu] = useState(false);
  const [leaving, setLeaving] = useState(false);

  // Serves both the menu and the form. The word is deleted on this phone first and synced without
  // waiting, so leaving doesn't depend on the network.
  const remove = useAction(async (live) => {
    const asks = { title: t.deleteAsk, label: common.del, kind: 'destructive' } as const;
    if (!word || !(await isSure(asks))) return;
    await deleteFamilyVocab(word.id);
    void sync();
    if (live()) leave();
  });
  const cancel = () => {
    edit.cancel();
    // If the word was deleted in the meantime, the page would be empty without its form.
    if (data === null) leave();
  };
  // Only the page action goes back with this delay; the arrow in the bar and a finished deletion
  // leave at once.
  const goBack = () => {
    setLeaving(true);
    setTimeout(leave, SPLIT_LEAVE_MS / 2);
  };
  // One action under one key with two faces: with a form it saves and offers to cancel, without
  // one it goes back.
  usePageAction({
    key: 'vocab',
    urgent: true,
    ...(edit.form
      ? {
          label: t.saveWord,
          icon: 'check',
          tone: 'accent',
          busy: edit.saving,
          onPress: edit.save,
          dismiss: leaving ? null : { label: common.cancel, onPress: cancel },
        }
      : { label: t.back, icon: 'back', tone: 'light', onPress: goBack }),
  });
  // Taken over only while a form is open, where it cancels the form instead of leaving the page.
  // During a save it does nothing, so the form can't close before the result is known.
  useBackButton(!!edit.form, () => !edit.saving && cancel());

  // The scroll view has a different key for reading and editing, so each starts at the top instead
  // of keeping the other's position. The banner's offset is the height of the bar: 6 above it, 40
  // for the buttons and 10 below make 56, so a warning starts right under it. A null word shows
  // neither the spinner nor any content.
  return (
    <View style={[s.page, { paddingTop: top + 6 }]}>
      <StatusBar style="light" />
      <View style={s.bar}>
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={common.back}
          hitSlop={8}
          onPress={edit.form ? cancel : leave}
          style={s.round}
        >
          <IconChevronLeft size={20} color={WHITE} />
        </Pressable>
        <Text numberOfLines={1} style={s.subtitle}>
          {edit.form ? t.editTitle : subtitle}
        </Text>
        {edit.form ? (
          <View style={s.none} />
        ) : (
          <Pressable
            accessibilityRole="button"
            accessibilityLabel={menuMore}
            hitSlop={8}
            onPress={() => setMenu(true)}
            style={s.round}
          >
            <IconDots size={20} color={WHITE} />
          </Pressable>
        )}
      </View>
      {warning && (
        <View style={[s.banner, { top: top + 56, left: margin, right: margin }]}>
          <Text accessibilityRole="alert" style={s.bannerText}>
            {warning}
          </Text>
        </View>
      )}
      {word === undefined && <PageLoading />}
      {word && (
        <TypingScroll
          key={edit.form ? 'edit' : 'view'}
          style={s.content}
          fadeColor={immersive}
          below={CAPSULE_ROOM}
        >
          {edit.form ? (
            <WordForm edit={edit} form={edit.form} onDelete={remove.run} />
          ) : (
            <WordView
              word={word}
              photoUri={edit.takenFor(word)}
              looking={meaning.looking}
              onLookUp={meaning.look}
              onEdit={edit.start}
            />
          )}
        </TypingScroll>
      )}
      <WordMenu
        visible={menu}
        word={word ?? null}
        onClose={() => setMenu(false)}
        onEdit={edit.start}
        onDelete={remove.run}
      />
    </View>
  );
}

/** The line with the book and the child, and the way out of the page. */
function useSurroundings(word: VocabWord | null | undefined) {
  const bookId = useBookId(word?.book_id);
  const { data } = useLoad(async () => {
    if (!bookId) return null;
    // The title and the name don't depend on each other, so they load together. If either is
    // missing, the filter drops it and no lone dot is left in the line.
    const [book, child] = await Promise.all([getBook(bookId), getCurrentChild()]);
    return [book && shownTitle(book), child?.name].filter(Boolean).join(' · ');
  }, bookId ?? '');
  return {
    subtitle: data ?? '',
    leave() {
      // The book of a deleted word isn't known here.
      leavePageOr(bookId ? `/coread/${bookId}` : '/(tabs)');
    },
  };
}

/** Looks up a word that has no meaning yet, and looks it up again when it or its line changes. */
function useMeaning(word: VocabWord | null | undefined) {
  const lang = useUiLang();
  // A count and not a flag, since lookups can overlap. If the line is corrected during the first
  // one, it goes 1, 2, 1, 0, and `looking` stays true until the last has ended.
  const [running, setRunning] = useState(0);
  const look = useHandler(async () => {
    if (!word) return;
    setRunning((was) => was + 1);
    await explainWord(word.id, lang);
    setRunning((was) => was - 1);
  });
  const seen = useRef('');
  // Holds just what a lookup depends on: a new page number or photo leaves this text the same and
  // starts nothing.
  const asked = word ? JSON.stringify([word.word, word.sentence]) : '';
  const isOpen = !!word && needsLookup(word);
  useEffect(() => {
    // Empty while the word is loading. The second check matters when the meanings arrive: `isOpen`
    // changes and the effect runs again, but the text has been seen.
    if (!asked || seen.current === asked) return;
    // Has to be read before `seen` is set. A word that opens with meanings isn't looked up, but if
    // 'lantren' is then corrected to 'lantern', the lookup runs whether or not meanings are
    // stored.
    const isFirst = seen.current === '';
    seen.current = asked;
    if (!isFirst || isOpen) void look();
  }, [asked, isOpen, look]);
  return { looking: running > 0, look: () => void look() };
}

/**
 * `none` is as wide as `round`, so the title stays centred when the menu button is gone. The
 * banner lets touches through to what lies under it.
 */
const useStyles = themedStyles((c) => ({
  page: { flex: 1, backgroundColor: c.immersive },
  bar: {
    ...Column,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    paddingBottom: 10,
  },
  round: {
    width: 40,
    height: 40,
    borderRadius: 20,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: ON_DARK.fill,
  },
  none: { width: 40 },
  subtitle: {
    flex: 1,
    fontFamily: Font.medium,
    fontSize: 14,
    lineHeight: 20,
    color: ON_DARK.ink2,
    textAlign: 'center',
  },
  banner: {
    position: 'absolute',
    zIndex: 2,
    padding: 12,
    borderRadius: Radius.inner,
    backgroundColor: c.accent,
    pointerEvents: 'none',
  },
  bannerText: {
    fontFamily: Font.medium,
    fontSize: 14,
    lineHeight: 20,
    color: c.onAccent,
    textAlign: 'center',
  },
  content: { ...Column, paddingTop: 14 },
}));

/*
 * Shows one book's reading, first as panes of notes and words and then as the closing form. The
 * session decides the phase, and both the page's buttons and the back action are derived from it.
 * `useClosing` supplies what happens once the reading is finished, including the shelf question
 * that is drawn over the page. Its `leaving` and `busy` also shut the way back, so the session is
 * not closed under a running save.
 */
import { useFocusEffect, useLocalSearchParams } from 'expo-router';
import { useCallback, useState } from 'react';
import { View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { scopeEpoch } from '@/lib/scope';
import { useSignal } from '@/lib/signal';
import { useHandler } from '@/lib/use-handler';
import { onBack } from '@/platform/back';
import { StatusBar } from '@/platform/status-bar';
import { themedStyles } from '@/ui/theme';
import { UnseenHeading } from '@/ui/unseen-heading';
import { usePageAction } from '@/ui/use-page-action';

import { closeSession } from './close-session';
import { ClosingForm } from './closing/closing-form';
import { useClosing } from './closing/use-closing';
import { useNoteSheets } from './notes/use-note-sheets';
import { PauseSheet } from './pause-sheet';
import { ReadingPanes } from './reading-panes';
import { SessionProvider, useSession } from './session';
import { TopBar } from './top-bar';
import { useWordSheet } from './words/use-word-sheet';

/** Room for the switch between notes and words below the capsule. */
const SWITCH_LIFT = 66;

/**
 * The key joins the scope's epoch and the book's id. When either changes, React builds the session
 * anew, and no draft or timer state carries over from the other book or scope.
 */
export function ReadingScreen() {
  const { id } = useLocalSearchParams<{ id: string }>();
  const epoch = useSignal(scopeEpoch);
  return (
    <SessionProvider key={`${epoch} ${id}`}>
      <Reading />
    </SessionProvider>
  );
}

function Reading() {
  const s = useStyles();
  const { top } = useSafeAreaInsets();
  const session = useSession();
  const { t, phase, pane, wordless, startedAt, bookId } = session;
  const [pausing, setPausing] = useState(false);
  const [addingChild, setAddingChild] = useState(false);
  const notes = useNoteSheets();
  const words = useWordSheet();
  // A manager without a child who taps the main button ends up here, and the top bar opens its way
  // to add one.
  const closing = useClosing({ addChild: () => setAddingChild(true) });

  const quit = () => closeSession(bookId);
  // Goes back one step at a time: from the form to the reading, from a running reading to the
  // pause sheet, and out at once if the timer was never started. While the closing is saving or
  // leaving, it does nothing.
  const back = useHandler(() => {
    if (closing.leaving || closing.busy) return;
    if (phase === 'after') session.back();
    else if (startedAt !== null) setPausing(true);
    else quit();
  });
  // The listener is there only while the screen has focus. `onBack` returns its own removal, which
  // the effect hands on as the cleanup.
  useFocusEffect(
    useCallback(
      () =>
        onBack(() => {
          back();
          // True even when `back` ignored the press, as it does during a save.
          return true;
        }),
      [back],
    ),
  );

  // A wordless book falls back to notes even if the words pane is still the chosen one.
  const showsWords = pane === 'words' && !wordless;
  const { coread } = t;
  const reads = phase === 'read';
  const skip = { label: coread.skip, icon: 'close' as const, onPress: closing.skip };
  /** Without a child nothing can be logged, and only managers can add one. */
  const isStuck = !reads && !session.child && !session.access.isManager;
  // While reading, the button starts the timer or finishes. Afterwards it records. Without a child
  // it runs the same `record`, which then asks a manager to add one instead of writing.
  const primary = reads
    ? startedAt === null
      ? { label: coread.start, icon: 'timer' as const, onPress: session.start }
      : { label: coread.finish, icon: 'check' as const, onPress: session.finish }
    : session.child
      ? { label: coread.record, icon: 'check' as const, onPress: closing.record }
      : { label: coread.addChildProfile, icon: 'plus' as const, onPress: closing.record };
  const write = {
    label: showsWords ? coread.addWord : coread.addNote,
    icon: 'edit' as const,
    onPress: showsWords ? () => words.open() : () => notes.write(null),
  };
  // Someone who is stuck gets `skip` as the main button below, so a second one beside it would be
  // a duplicate.
  const secondary = reads ? write : isStuck ? null : skip;
  // The lift applies only where the switch between notes and words is shown, so not in the form
  // and not for a wordless book.
  usePageAction({
    key: 'coread',
    // No open question may take the place of these buttons during a reading.
    urgent: true,
    tone: 'accent',
    busy: closing.busy,
    lift: reads && !wordless ? SWITCH_LIFT : 0,
    dismiss: closing.leaving ? null : secondary,
    ...(isStuck ? skip : primary),
  });

  return (
    <View style={[s.page, { paddingTop: top + 6 }]}>
      <StatusBar style="light" />
      <UnseenHeading text={session.book?.title ?? ''} />
      <TopBar onBack={back} addingChild={addingChild} setAddingChild={setAddingChild} />
      {reads ? <ReadingPanes notes={notes} words={words} /> : <ClosingForm closing={closing} />}
      <PauseSheet
        visible={pausing}
        onClose={() => setPausing(false)}
        onFinish={session.finish}
        onQuit={quit}
      />
      {notes.sheets}
      {words.sheet}
      {closing.shelfAsk}
    </View>
  );
}

const useStyles = themedStyles((c) => ({
  page: { flex: 1, backgroundColor: c.immersive },
}));

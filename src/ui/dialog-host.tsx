/*
 * Turns each question into a promise and puts it in a shared queue, whose head `DialogHost` draws
 * as a card. A button or closing the card calls the entry's `answer`, which resolves the promise
 * and removes the entry, so that the next question moves up. The handler is registered when the
 * module loads, so a question asked before the host is mounted waits in the queue.
 */
import { useState } from 'react';
import { Pressable, View } from 'react-native';

import { signal, useSignal } from '@/lib/signal';
import { type DialogButton, hostDialogs, type Question } from '@/platform/dialog';

import { ModalCard } from './modal-card';
import { Text } from './text';
import { Font, Radius, themedStyles } from './theme';

interface Asked {
  question: Question;
  answer: (answer: string | null) => void;
}

/** The questions that wait for an answer. The first one is on the screen. */
const asked = signal<Asked[]>([]);

hostDialogs(
  (question) =>
    new Promise((resolve) => {
      const entry: Asked = {
        question,
        answer(answer) {
          resolve(answer);
          // Entries are compared by identity, so the same question asked twice keeps its other
          // entry. A second press on an answered question changes nothing: its promise is settled
          // and its entry gone.
          asked.set(asked.get().filter((one) => one !== entry));
        },
      };
      asked.set([...asked.get(), entry]);
    }),
);

/** Shows questions in browsers, which have no alerts with named buttons. Mounted once. */
export function DialogHost() {
  const s = useStyles();
  const first = useSignal(asked).at(0);
  // Keeps the question after its answer has emptied the queue, so that the card still has its
  // content when `visible` turns false.
  const [last, setLast] = useState(first);
  // Setting the state while rendering makes React render again at once, without first showing the
  // old question. The comparison ends the loop, and the check of `first` keeps an empty queue from
  // clearing `last`.
  if (first && first !== last) setLast(first);
  if (!last) return null;
  const { title, text, buttons } = last.question;
  // Closing the card without a button counts as the answer `null`, so the asker is not left
  // waiting.
  return (
    <ModalCard visible={!!first} onClose={() => last.answer(null)}>
      <View accessibilityRole="alert" style={s.body}>
        <Text accessibilityRole="header" style={s.title}>
          {title}
        </Text>
        {!!text && <Text style={s.text}>{text}</Text>}
        <View style={[s.buttons, buttons.length > 2 && s.stacked]}>
          {buttons.map((button) => (
            <DialogChoice
              key={button.answer}
              button={button}
              onPress={() => last.answer(button.answer)}
            />
          ))}
        </View>
      </View>
    </ModalCard>
  );
}

/**
 * The box and the ink are looked up by the same kind, so a new kind needs an entry in both tables.
 * A button without one looks like `default`.
 */
function DialogChoice({ button, onPress }: { button: DialogButton<string>; onPress: () => void }) {
  const s = useStyles();
  const kind = button.kind ?? 'default';
  const box = { default: s.main, cancel: s.cancel, destructive: s.destructive }[kind];
  const ink = { default: s.mainInk, cancel: s.cancelInk, destructive: s.destructiveInk }[kind];
  return (
    <Pressable
      accessibilityRole="button"
      onPress={onPress}
      style={({ pressed }) => [s.button, box, pressed && s.pressed]}
    >
      <Text style={[s.label, ink]}>{button.label}</Text>
    </Pressable>
  );
}

const useStyles = themedStyles((c) => ({
  body: { padding: 22, paddingTop: 24 },
  title: { fontFamily: Font.bold, fontSize: 18, lineHeight: 25, color: c.ink },
  text: {
    fontFamily: Font.regular,
    fontSize: 14,
    lineHeight: 21,
    color: c.ink2,
    marginTop: 8,
  },
  buttons: { flexDirection: 'row', flexWrap: 'wrap', gap: 10, marginTop: 22 },
  stacked: { flexDirection: 'column', flexWrap: 'nowrap' },
  button: {
    flexGrow: 1,
    minWidth: 120,
    minHeight: 46,
    paddingHorizontal: 14,
    paddingVertical: 10,
    borderRadius: Radius.pill,
    alignItems: 'center',
    justifyContent: 'center',
  },
  pressed: { opacity: 0.75 },
  label: { fontFamily: Font.semibold, fontSize: 15, textAlign: 'center' },
  main: { backgroundColor: c.chrome },
  mainInk: { color: c.onChrome },
  cancel: { backgroundColor: c.chipSoft },
  cancelInk: { color: c.ink2 },
  destructive: { backgroundColor: c.dangerTint },
  destructiveInk: { color: c.danger },
}));

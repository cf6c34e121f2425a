import { Alert } from 'react-native';

import { type DialogHost, type Question } from './dialog-types';

export type * from './dialog-types';

/** Asks in an alert of the system. If the user dismisses it, the answer is null. */
export const ask = <Answer extends string>(question: Question<Answer>): Promise<Answer | null> =>
  new Promise((resolve) => {
    Alert.alert(
      question.title,
      question.text,
      question.buttons.map(({ label, answer, kind }) => ({
        text: label,
        style: kind ?? 'default',
        onPress: () => resolve(answer),
      })),
      { cancelable: true, onDismiss: () => resolve(null) },
    );
  });

/** Does nothing: only browsers need the app to draw its alerts. */
export const hostDialogs = (_host: DialogHost): void => {};

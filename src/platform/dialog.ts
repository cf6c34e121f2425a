import { Alert } from 'react-native';

import { type DialogHost, type Question } from './dialog-types';

export type * from './dialog-types';

/** Asks in a system alert. Dismissing it answers too: with null. */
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

/** Phones draw their alerts themselves. */
export const hostDialogs = (_host: DialogHost): void => {};

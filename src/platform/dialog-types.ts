/**
 * Describes a dialog as data, so that system alerts and a `DialogHost` can both show a `Question`.
 */
export interface DialogButton<Answer extends string> {
  label: string;
  answer: Answer;
  kind?: 'cancel' | 'destructive';
}

export interface Question<Answer extends string = string> {
  title: string;
  text?: string;
  /** One to three. */
  buttons: DialogButton<Answer>[];
}

export type DialogHost = (question: Question) => Promise<string | null>;

import { type NoticeTone, notify } from '@/capsule';

interface Toast {
  show: (text: string, tone?: NoticeTone) => void;
}

const toast: Toast = { show: (text, tone = 'info') => notify(text, { tone }) };

/** Short feedback after an action: a notice like any other, kept in the inbox too. */
export const useToast = (): Toast => toast;

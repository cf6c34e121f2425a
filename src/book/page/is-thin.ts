import { type BookInsight } from '@/lib/insight';

/** Too little is published about the book for a firm evaluation. */
export const isThin = ({ evidence_level: level }: BookInsight): boolean =>
  level === 'thin' || level === 'none';

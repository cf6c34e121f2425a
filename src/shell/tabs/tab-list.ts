import { type UiStrings } from '@/strings';
import { type GlyphName } from '@/ui/symbols';

interface Tab {
  /** The name of its route file. */
  name: string;
  label: keyof UiStrings['tabs'];
  glyph: GlyphName;
}

/** From left to right. */
export const TABS: readonly Tab[] = [
  { name: 'index', label: 'shelf', glyph: 'autoStories' },
  { name: 'plan', label: 'plan', glyph: 'calendarMonth' },
  { name: 'logs', label: 'logs', glyph: 'schedule' },
  { name: 'settings', label: 'settings', glyph: 'settings' },
];

import { type ComponentType } from 'react';

import { BookSection } from './book-section';
import { CapsuleSection, FloatingSection } from './capsule-section';
import { ColourSection } from './colour-section';
import { ControlSection, WheelSection } from './control-section';
import { EmptyOver, EmptySection } from './empty-section';
import { GlyphSection, IconSection } from './icon-section';
import { OptionSection } from './option-section';
import { ShareSection } from './share-section';
import { SheetSection } from './sheet-section';
import { StatusOver, StatusSection } from './status-section';

/** A new component gets a section here. */
export const KIT: Record<string, ComponentType> = {
  colours: ColourSection,
  icons: IconSection,
  glyphs: GlyphSection,
  capsule: CapsuleSection,
  status: StatusSection,
  sheet: SheetSection,
  books: BookSection,
  options: OptionSection,
  controls: ControlSection,
  wheels: WheelSection,
  sharing: ShareSection,
  'empty states': EmptySection,
};

/** What a section draws over the page, rather than in it. */
export const KIT_OVER: Record<string, ComponentType> = {
  capsule: FloatingSection,
  status: StatusOver,
  'empty states': EmptyOver,
};

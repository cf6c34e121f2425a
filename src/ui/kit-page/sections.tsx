import { type ComponentType } from 'react';

import { BookSection } from './book-section';
import { CapsuleSection, FloatingSection } from './capsule-section';
import { ColourSection } from './colour-section';
import { ControlSection, WheelSection } from './control-section';
import { EmptyOver, EmptySection } from './empty-section';
import { FieldSection } from './field-section';
import { GlyphSection, IconSection } from './icon-section';
import { OptionSection } from './option-section';
import { PageSection } from './page-section';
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
  fields: FieldSection,
  wheels: WheelSection,
  sharing: ShareSection,
  pages: PageSection,
  'empty states': EmptySection,
};

/** What a section draws over the page, rather than in it. */
export const KIT_OVER: Record<string, ComponentType> = {
  capsule: FloatingSection,
  status: StatusOver,
  'empty states': EmptyOver,
};

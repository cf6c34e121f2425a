import { answered } from '@/lib/answered';

import { type MeRecord } from './wire/family';

/** The signed-in user and their family as last heard, for screens that draw before they ask. */
export const keptMe = answered<MeRecord>();

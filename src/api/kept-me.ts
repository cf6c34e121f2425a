import { answered } from '@/lib/answered';

import { type MeRecord } from './wire/family';

/**
 * What the service last said about the signed-in user and their family. Pages show it until the
 * service answers again.
 */
export const keptMe = answered<MeRecord>();

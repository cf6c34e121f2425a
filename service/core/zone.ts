import { type Fields } from './fields';
import { Refusal } from './refusal';

/** None of the world's clocks is further from UTC. */
const FURTHEST = 14 * 60;

/** The zone of the phone that asks, for `localTime`. Older versions of the app don't send it. */
export function zoneIn(body: Fields<'zone'>): number | undefined {
  const zone = body.number('zone') ?? undefined;
  if (Math.abs(zone ?? 0) > FURTHEST) throw new Refusal(400, 'invalid_field', { field: 'zone' });
  return zone;
}

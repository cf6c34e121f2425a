/*
 * Decides which themes a sync sends for the app's first page, and counts the taps on their layers.
 * The themes are built twice when the module loads, with and without a link behind the moon, and
 * each set carries a hash as its version. A sync picks one set and sends it only if the phone
 * names another version. A tap is checked against the same definitions before it is counted.
 */
import { createHash } from 'node:crypto';

import { type HomeDecor, type SyncResponse } from '@/api/wire/sync';

import { offersInvented } from '../books/offered';
import { idOf } from '../catalogue/books';
import { type Callers } from '../core/callers';
import { missing } from '../core/refusal';
import { localTime, type Service } from '../core/service';

/**
 * The key is what the insert in `homeDecorRoutes` conflicts on, so it has to stay theme, layer and
 * day. No person or family is kept, only sums over everybody.
 */
export const DECOR_SCHEMA = `
CREATE TABLE IF NOT EXISTS decor_taps (
  theme TEXT NOT NULL,
  layer TEXT NOT NULL,
  day TEXT NOT NULL,
  taps INTEGER NOT NULL,
  PRIMARY KEY (theme, layer, day)
);`;

/**
 * Pictures for the app's first page, besides the seasonal ones that the app has itself. `behindMoon`
 * opens when somebody taps the moon.
 */
const themes = (behindMoon?: string) => [
  {
    id: 'moonlight',
    schedule: { hours: ['20:00', '05:00'] },
    layers: [
      {
        id: 'moon',
        src: '/covers/decor-moonlight.webp',
        anchor: 'screenTop',
        slot: 'back',
        edge: 'left',
        aspect: 1,
        x: 0,
        y: -20,
        w: 216,
        max_w_frac: 0.52,
        room: 1.5,
        dark_opacity: 0.8,
        href: behindMoon,
      },
      {
        id: 'sleeping-fox',
        src: '/covers/decor-sleeping-fox.webp',
        anchor: 'navTop',
        slot: 'overNav',
        edge: 'right',
        aspect: 7 / 6,
        x: -4,
        y: -8,
        w: 80,
        room: 1,
        min_w: 40,
        avoid_capsule: true,
        yield_to_capsule: true,
        animated: true,
      },
    ],
  },
];

/**
 * Any change to a theme changes the hash, so phones fetch it without a number being raised by
 * hand. JSON drops an undefined `href`, so the sets with and without a list get different
 * versions.
 */
const versioned = (of: ReturnType<typeof themes>): HomeDecor => ({
  ver: createHash('sha256').update(JSON.stringify(of)).digest('hex').slice(0, 12),
  themes: of,
});
/** With a list of invented books that grow quieter with every page. */
const WITH_LIST = versioned(themes(`app:list/${idOf('list:calm-nights')}`));
const WITHOUT_LIST = versioned(themes());

/** Empty if the phone already has these themes. */
export function homeDecor(service: Service, known: string): Pick<SyncResponse, 'home_decor'> {
  const home_decor = offersInvented(service) ? WITH_LIST : WITHOUT_LIST;
  return known === home_decor.ver ? {} : { home_decor };
}

export function homeDecorRoutes({ member }: Callers, { db, now }: Service): void {
  member.post('/home-decor/:id/tap', ({ param, body }) => {
    // Only ids are compared here, so the themes need no link. Made-up ids find nothing, and never
    // reach the table.
    const theme = themes().find(({ id }) => id === param('id'));
    const layer = theme?.layers.find(({ id }) => id === body.required('layer', 64));
    if (!theme || !layer) throw missing('not_found');
    db.run(
      `INSERT INTO decor_taps (theme, layer, day, taps) VALUES (?, ?, ?, 1)
       ON CONFLICT (theme, layer, day) DO UPDATE SET taps = taps + 1`,
      theme.id,
      layer.id,
      localTime(now()).slice(0, 10),
    );
  });
}

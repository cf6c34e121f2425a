/*
 * Builds the part of the sync answer that carries messages: one broadcast, passed through offered,
 * and two empty lists. The date is worked out from the clock at each call, so the message is three
 * days old whenever it is asked for.
 */
import { type SyncResponse } from '@/api/wire/sync';

import { offered } from '../books/offered';
import { idOf } from '../catalogue/books';
import { localTime, type Service } from '../core/service';

const DAY_MS = 86_400_000;

/** The service's messages to all grown-ups. */
export const bulletins = (
  service: Service,
): Pick<SyncResponse, 'broadcasts' | 'broadcasts_withdrawn' | 'bulletins'> => ({
  broadcasts: offered(service, [
    {
      id: 'calm-nights',
      title: { zh: '新书单：睡前十分钟', en: 'New list: ten minutes before sleep' },
      body: {
        zh: '八本一页比一页安静的书，今晚就能开始。',
        en: 'Eight books that grow quieter with every page. Begin tonight.',
      },
      link: `app:list/${idOf('list:calm-nights')}`,
      at: localTime(service.now() - 3 * DAY_MS),
    },
  ]),
  broadcasts_withdrawn: [],
  bulletins: [],
});

import { wipeLocalScope } from '@/api/scope';
import { handleBarcode } from '@/scan/barcode/handle-barcode';
import { shootLookup } from '@/scan/lookup/look-up-cover';
import { shootCovers } from '@/scan/shots/cover-queue';
import { pageOpened } from '@/scan/screen/life';
import { openingOf, type ScanParams } from '@/scan/visit/params';
import { sheetGone } from '@/scan/visit/sheets';
import { type SheetName } from '@/scan/visit/state';
import { openVisit, type Visit } from '@/scan/visit/visit';
import { upsertChild } from '@/store/children';
import { syncFresh, waitForSyncIdle } from '@/sync';

import { idOf } from '../../service/catalogue/books';
import { writeRow } from '../../service/core/rows';
import { photoFile } from './photos';
import { opened } from './router';
import { serviceForTest, type TestService } from './service';
import { signIn } from './sign-in';

/** A family with one child, whose scan screen a test can open. Both are gone after the test. */
export function scanningFamily() {
  const now = {} as { service: TestService; open: (params?: ScanParams) => Promise<ScanVisit> };
  const visits: ScanVisit[] = [];
  beforeEach(async () => {
    now.service = await serviceForTest();
    await signIn(now.service);
    await upsertChild({ name: 'Mia', birthday: null });
    tryInvented(now.service);
    await syncFresh();
    opened.length = 0;
    now.open = async (params) => {
      const visit = await openScan(params);
      visits.push(visit);
      return visit;
    };
  });
  afterEach(async () => {
    now.service.between = null;
    for (const { leave, visit } of visits.splice(0)) {
      leave();
      await Promise.allSettled([visit.chain, ...visit.underWay]);
    }
    await now.service.idle();
    await waitForSyncIdle();
    await wipeLocalScope();
    await now.service.close();
  });
  return now;
}

/** The family has once wished for an invented book. So it is offered all that these books have. */
function tryInvented({ service }: TestService): void {
  const { id } = service.db.get<{ id: string }>('SELECT id FROM families')!;
  const wish = { book_id: idOf('ducks') };
  writeRow(service, id, 'wishlist', 'former wish', wish, { deleted: true });
}

/** From now on the service can't read covers, and gets no answers from Open Library. */
export async function takeModelAway({ service }: TestService): Promise<void> {
  service.dev = false;
  service.openLibrary = { url: '', pause: 0, closing: AbortSignal.abort() };
  await syncFresh();
}

/** The scan screen without its drawing: what a user does there, and what comes of it. */
export interface ScanVisit {
  visit: Visit;
  /** Holds a barcode before the camera, after the one before has gone. */
  scan: (isbn: string) => Promise<void>;
  /** Photographs a cover, and waits until the scanner has dealt with it. */
  shoot: (cover: Promise<string>) => Promise<void>;
  /** Closes the page, as every way off it does. */
  leave: () => void;
}

async function openScan(params: ScanParams = {}): Promise<ScanVisit> {
  const visit = openVisit(await openingOf(params), params);
  let photo = '';
  const takePictureAsync = async () => ({ uri: photo, width: 340, height: 460, format: 'jpg' });
  const leave = pageOpened(visit, {
    camera: () => (photo ? ({ takePictureAsync } as never) : null),
    coverFrame: async () => null,
  });
  // No sheets are drawn here, so one that closes is gone at once.
  visit.state.subscribe(() => {
    for (const name of [...visit.closings.keys()] as SheetName[]) sheetGone(visit, name);
  });
  let hasLeft = false;
  const rests = () => visit.get().shots.every(({ status }) => !WORKING.includes(status));
  return {
    visit,
    async scan(isbn) {
      visit.code.locked = false;
      visit.code.handled = [];
      await handleBarcode(visit, isbn);
      await visit.chain;
    },
    async shoot(cover) {
      photo = await photoFile(cover);
      const isLookup = visit.get().mode === 'read' || visit.get().notThis;
      await (isLookup ? shootLookup : shootCovers)(visit, 'camera');
      while (!rests()) await new Promise((resolve) => setTimeout(resolve, 5));
    },
    leave() {
      if (!hasLeft) leave();
      hasLeft = true;
    },
  };
}

const WORKING = ['queued', 'matching'];

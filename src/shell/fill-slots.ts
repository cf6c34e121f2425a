/*
 * Connects functions of the upper folders to the slots through which other folders call them. The
 * work is done while the module loads: it exports nothing, so an import for its effect alone is
 * enough and must not be dropped as unused. A call through a slot reaches its function only after
 * this has run.
 */
import { errorText } from '@/api/errors';
import { confirmLossSlot, countUnsentSlot } from '@/api/scope';
import { notify } from '@/capsule';
import { confirmLoss } from '@/family/confirm-scope-change';
import { adoptHomeDecor, decorVer } from '@/home/decor/remote-themes';
import * as jobs from '@/jobs/slots';
import { countUnsent } from '@/jobs/unsent';
import { failureSlot } from '@/lib/failure';
import { celebrateReading } from '@/milestones/celebrate';
import { openHere } from '@/platform/tab';
import { followSet } from '@/shelf/asks/follow-set';
import {
  ackShelfBatches,
  noteChildShelfAdds,
  pendingShelfBatches,
  rekeyShelfBatches,
} from '@/shelf/batches/outgoing';
import { adoptChildShelfBatches } from '@/shelf/batches/received';
import { restartSlot } from '@/store/db';
import { homeDecorSlots, shelfBatchSlots } from '@/sync';

/* Some folders call functions of others that they may not import. They get these functions here. */
failureSlot.fill((error) => notify(errorText(error), { tone: 'error' }));
confirmLossSlot.fill(confirmLoss);
// An unknown count, null or undefined, becomes Infinity, so that a caller who compares it with 0
// doesn't take it for "nothing unsent".
countUnsentSlot.fill(async () => (await countUnsent()) ?? Infinity);
restartSlot.fill(openHere);
homeDecorSlots.decorVer.fill(decorVer);
homeDecorSlots.adoptHomeDecor.fill(adoptHomeDecor);

jobs.celebrateReading.fill(celebrateReading);
jobs.followSet.fill(followSet);
jobs.noteChildShelfAdds.fill(noteChildShelfAdds);
shelfBatchSlots.pendingShelfBatches.fill(pendingShelfBatches);
shelfBatchSlots.ackShelfBatches.fill(ackShelfBatches);
shelfBatchSlots.rekeyShelfBatches.fill(rekeyShelfBatches);
shelfBatchSlots.adoptChildShelfBatches.fill(adoptChildShelfBatches);

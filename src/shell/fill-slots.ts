import { errorText } from '@/api/errors';
import { notify } from '@/capsule';
import { failureSlot } from '@/lib/failure';
import { markHomeReady } from '@/lib/ready';
import { adoptHomeDecor, decorVer } from '@/shelf/decor';
import { homeReady } from '@/shelf/tab/slots';
import { homeDecorSlots } from '@/sync';

/* What lower folders ask for, and only the whole app can give. */
failureSlot.fill((error) => notify(errorText(error), { tone: 'error' }));
homeReady.fill(markHomeReady);
homeDecorSlots.decorVer.fill(decorVer);
homeDecorSlots.adoptHomeDecor.fill(adoptHomeDecor);

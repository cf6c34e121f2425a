import { errorText } from '@/api/errors';
import { notify } from '@/capsule';
import { failureSlot } from '@/lib/failure';
import { markHomeReady } from '@/lib/ready';
import { homeReady } from '@/shelf/tab/slots';

/* What lower folders ask for, and only the whole app can give. */
failureSlot.fill((error) => notify(errorText(error), { tone: 'error' }));
homeReady.fill(markHomeReady);

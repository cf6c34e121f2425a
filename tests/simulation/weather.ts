import { type Chance } from '../support/chance';
import { type Clock } from './clock';
import { type Phone } from './phone';

const MINUTE = 60_000;

type Ask = (phone: Phone, url: string, init: RequestInit) => Promise<Response>;

/** What becomes of requests and their answers on the way. */
export class Weather {
  isFine = true;

  constructor(
    private clock: Clock,
    private chance: Chance,
    private ask: Ask,
  ) {}

  /** Takes the place of `fetch` on this phone. */
  async carry(phone: Phone, url: string, init: RequestInit): Promise<Response> {
    if (!phone.isOnline) throw new Error('Network request failed');
    const givenUp = new Promise<never>((_, reject) => {
      init.signal?.addEventListener('abort', () => reject(new Error('Aborted')));
    });
    const answer = this.isFine ? this.ask(phone, url, init) : this.throughStorm(phone, url, init);
    return Promise.race([answer, givenUp]);
  }

  /** Now and then a phone is busy, so that other things happen between two of its steps. */
  hold(): Promise<void> | null {
    const { chance, clock } = this;
    return this.isFine || !chance.maybe(0.01) ? null : clock.sleep(chance.below(3000));
  }

  private async throughStorm(phone: Phone, url: string, init: RequestInit): Promise<Response> {
    const { chance, clock } = this;
    const travel = () => clock.sleep(chance.maybe(0.1) ? chance.below(MINUTE) : chance.below(2000));
    const fate = chance.next();
    await travel();
    if (fate < 0.08) throw new Error('The network connection was lost');
    const answer = await this.ask(phone, url, init);
    if (fate < 0.2 && url.endsWith('/sync')) {
      clock.after(chance.below(10 * MINUTE), () => void this.ask(phone, url, init));
    }
    await travel();
    if (fate > 0.95) return new Promise(() => {});
    if (fate > 0.85) throw new Error('The network connection was lost');
    return answer;
  }
}

import { type RunningService, startService } from '../../service/start';
import { currentRev, type Row } from '../../service/sync/rows';
import { Chance } from './chance';
import { Clock } from './clock';
import { CHILDS_DOINGS, DOINGS, Hand, NothingThere } from './doings';
import { findDifferences, findStrangers } from './judge';
import { Memory } from './memory';
import { type App, Phone, type World } from './phone';
import { Weather } from './weather';

const SECOND = 1000;
const MINUTE = 60 * SECOND;
const HOUR = 60 * MINUTE;
const BEGINNING = new Date(2026, 2, 2, 8).getTime();
const MOMENTS = 250;
/** How long nobody does anything. */
const PAUSES = [0, 0, 50, 500, 2 * SECOND, 10 * SECOND, MINUTE, 5 * MINUTE];
/** By then nothing is on its way any more. */
const CALM = 15 * MINUTE;

/** The phone numbers by which people sign in; a child's tablet is paired instead. */
const OWNERS = {
  Mum: '13800000001',
  'Mum’s tablet': '13800000001',
  Dad: '13800000002',
  Gran: '13800000003',
  Mia: null,
};

export interface Ending {
  /** Everything that the family has lost; empty when all is well. */
  losses: string[];
  /** All that happened. */
  log: string[];
}

/** Some days of a family, as the seed will have them. */
export async function tellStory(seed: number, followed = ''): Promise<Ending> {
  const clock = new Clock(BEGINNING);
  const chance = new Chance(seed);
  const service = await startService({
    data: ':memory:',
    dev: true,
    now: () => clock.now,
    random: chance.bytes,
  });
  const story = new Story(clock, chance, service, followed);
  try {
    await story.begin();
    for (let moment = 0; moment < MOMENTS; moment += 1) await story.goOn();
    await story.comeToRest();
    await story.judge();
  } catch (error) {
    story.losses.push(`The story broke off: ${(error as Error).stack}`);
  } finally {
    story.end();
    await service.close();
  }
  return story;
}

class Story implements Ending {
  readonly losses: string[] = [];
  readonly log: string[] = [];
  private memory: Memory;
  private weather: Weather;
  private world: World;
  private phones: Phone[];
  private mum: Phone;
  private mia: Phone;
  private miasId = '';
  private invitation = '';

  constructor(
    private clock: Clock,
    private chance: Chance,
    private running: RunningService,
    /** Part of a row's id, to have its way in the log. */
    private followed: string,
  ) {
    this.memory = new Memory(running.service);
    this.weather = new Weather(clock, chance, (url, init) => this.ask(url, init));
    this.world = {
      clock,
      chance,
      carry: (phone, url, init) => {
        // What is sent now may not be seen as unsent any more.
        this.memory.watch(phone);
        return this.weather.carry(phone, url, init);
      },
      note: (line) => this.note(line),
    };
    this.phones = Object.keys(OWNERS).map((name) => this.newPhone(name));
    this.mum = this.phones[0]!;
    this.mia = this.phones.at(-1)!;
  }

  private newPhone(name: string): Phone {
    const { chance, world } = this;
    return new Phone(name, world, chance.below(6 * MINUTE) - 3 * MINUTE);
  }

  private note(line: string): void {
    this.log.push(`${new Date(this.clock.now).toISOString().slice(5, 23)} ${line}`);
  }

  /** Asks the service, which works while the world's clock stands still. */
  private async ask(url: string, { method, headers, body }: RequestInit): Promise<Response> {
    const { db } = this.running.service;
    const path = url.replace(/^\w+:\/\/[^/]*/, '');
    const before = currentRev(db);
    const answer = await this.clock.during(
      this.running.inject({
        method: method as 'GET',
        url: path,
        headers: headers as Record<string, string>,
        payload: body as string | undefined,
      }),
    );
    const { statusCode: status, payload } = answer;
    this.note(`  ${method} ${path}: ${status}${status < 400 ? '' : ` ${payload}`}`);
    this.follow('sends', body as string);
    this.follow('gets', payload);
    if (status >= 500) this.losses.push(`${path} failed: ${payload}`);
    if (path !== '/api/sync') {
      const written = db.all<Row>('SELECT * FROM rows WHERE rev > ?', before);
      for (const row of written) this.memory.watchService(row);
    }
    return {
      status,
      text: async () => payload,
      headers: { get: (name: string) => answer.headers[name.toLowerCase()] ?? null },
    } as unknown as Response;
  }

  /** Notes the way of the one row that somebody wants to know about. */
  private follow(way: 'sends' | 'gets', json: string): void {
    if (!this.followed || !json?.includes(this.followed)) return;
    const { changes = {}, push_revs = {} } = JSON.parse(json);
    const rows = [...Object.values(changes).flat(), push_revs].map((row) => JSON.stringify(row));
    for (const row of rows.filter((one) => one.includes(this.followed))) {
      this.note(`    ${way} ${row}`);
    }
  }

  private open(phone: Phone): App {
    if (phone.isRunning) return phone.app;
    const app = phone.start();
    app.onLocalScopeWiped(() => this.memory.forget(phone));
    return app;
  }

  private async signIn(phone: Phone): Promise<void> {
    const app = this.open(phone);
    const number = OWNERS[phone.name as keyof typeof OWNERS];
    if (number) {
      const { dev_code: code } = await app.sendSmsCode(number);
      await app.session.loginWithSms({ phone: number, code: code! });
    } else {
      const { code } = await this.mum.app.family.createChildPairCode(this.miasId);
      await app.session.pairChildDevice(code);
    }
  }

  private async letIn({ family, session }: App = this.open(this.mum)): Promise<void> {
    const { members } = (await session.fetchMe()).family;
    for (const { id, membership_status: status } of members) {
      if (status === 'pending') await family.approveMember(id);
    }
  }

  /** The family gets together, in fine weather. */
  async begin(): Promise<void> {
    const { mum, mia, phones } = this;
    for (const phone of phones) if (phone !== mia) await this.signIn(phone);
    this.invitation = (await mum.app.session.fetchMe()).family.invite_code;
    for (const phone of phones) {
      if (['Dad', 'Gran'].includes(phone.name)) {
        await phone.app.session.joinFamilyByCode(this.invitation);
      }
    }
    await this.letIn();
    await mum.app.upsertChild({ name: 'Leo', birthday: '2018-05-05' });
    this.miasId = await mum.app.upsertChild({ name: 'Mia', birthday: '2021-05-05' });
    await mum.app.syncFresh();
    const { consent } = await mum.app.family.listChildDevices(this.miasId);
    await mum.app.family.agreeChildDeviceConsent(this.miasId, consent!.version);
    await this.signIn(mia);
    for (const phone of phones) await phone.app.syncFresh();
    for (const phone of phones) this.memory.watch(phone);
    this.weather.isFine = false;
  }

  async goOn(): Promise<void> {
    const { chance, clock, phones } = this;
    const phone = chance.pick(phones);
    this.surprise(phone);
    // Nobody waits for it: the app may be killed meanwhile.
    void this.use(phone);
    await clock.settle();
    for (const one of phones) this.memory.watch(one);
    await clock.pass(chance.pick(PAUSES));
    for (const one of phones) this.memory.watch(one);
    if (chance.maybe(0.03)) await this.sleep();
  }

  /** Somebody takes the phone and does something. */
  private async use(phone: Phone): Promise<void> {
    const app = this.open(phone);
    const [what, act] = await this.nextDoing(phone, app);
    this.note(`${phone.name} ${what}`);
    try {
      await act(new Hand(phone, app, this.chance));
      if (this.chance.maybe(0.7)) void app.sync();
    } catch (error) {
      if (error instanceof NothingThere || error instanceof app.ScopeLeft) return;
      if ('status' in (error as Error))
        this.note(`${phone.name} is told: ${(error as Error).message}`);
      else this.losses.push(`${phone.name} ${what}: ${(error as Error).stack}`);
    }
  }

  private async sleep(): Promise<void> {
    this.note('Good night');
    for (const phone of this.phones) phone.kill();
    await this.clock.pass(9 * HOUR);
  }

  /** What phones do by themselves. */
  private surprise(phone: Phone): void {
    const { chance } = this;
    const surprise = chance.next();
    if (surprise < 0.1) phone.isOnline = !phone.isOnline;
    else if (surprise < 0.15) phone.killAfter(chance.below(40));
    else if (surprise < 0.17) phone.kill();
    else if (surprise < 0.19) phone.clockError = chance.below(2 * HOUR) - HOUR;
    else return;
    this.note(`${phone.name}: ${phone.isOnline ? 'online' : 'offline'}, ${phone.isRunning}`);
  }

  private async nextDoing(
    phone: Phone,
    app: App,
  ): Promise<[string, (hand: Hand) => Promise<unknown>]> {
    const { chance } = this;
    if (!(await app.getToken())) return ['signs in', () => this.signIn(phone)];
    if ((await app.getMyAccess()).pending) return ['waits to be let in', async () => {}];
    if (phone === this.mia) return chance.pick(CHILDS_DOINGS);
    if (!chance.maybe(0.04)) return chance.pick(DOINGS);
    return chance.pick(this.changesOfFamily(phone, app));
  }

  /** Who comes, who goes, and who has another family too. */
  private changesOfFamily(phone: Phone, { pendingCount, session, syncFresh }: App) {
    const changes: [string, () => Promise<unknown>][] = [];
    if (OWNERS[phone.name as keyof typeof OWNERS] === OWNERS.Mum) {
      changes.push(['lets everybody in', () => this.letIn(phone.app)]);
      changes.push([
        'puts somebody out',
        async () => {
          const { members } = (await session.fetchMe()).family;
          const others = members.filter(({ role }) => role !== 'owner');
          if (others.length > 0) await phone.app.family.removeMember(this.chance.pick(others).id);
        },
      ]);
      return changes;
    }
    const leave = (act: () => Promise<unknown>) => async () => {
      await syncFresh();
      if ((await pendingCount()) === 0 || this.chance.maybe(0.2)) await act();
    };
    changes.push(['joins', leave(() => session.joinFamilyByCode(this.invitation))]);
    changes.push([
      'turns to another family',
      leave(async () => {
        const { families } = await session.fetchMe();
        await session.switchFamily(this.chance.pick(families).family_id);
      }),
    ]);
    return changes;
  }

  /** Everybody is online, nobody does anything, and what was on its way has arrived. */
  async comeToRest(): Promise<void> {
    const { clock, phones } = this;
    this.note('All is calm');
    this.weather.isFine = true;
    for (const phone of phones) {
      phone.killAfter(Infinity);
      phone.isOnline = true;
    }
    await clock.pass(CALM);
    for (let round = 0; round < 4; round += 1) {
      for (const phone of phones) {
        const app = this.open(phone);
        if (!(await app.getToken())) await this.signIn(phone);
        await app.syncFresh();
        await clock.pass(MINUTE);
        this.memory.watch(phone);
      }
      await this.letIn();
    }
  }

  async judge(): Promise<void> {
    const { losses, memory, mia, phones, running } = this;
    const families = new Set<string>();
    for (const phone of phones) {
      const { error, pendingCount } = await phone.app.syncFresh();
      if (error || pendingCount > 0) {
        losses.push(`${phone.name} keeps ${pendingCount} changes to itself: ${error}`);
      }
      losses.push(...findStrangers(phone, running.service));
      if (phone === mia) continue;

      const fresh = this.newPhone(phone.name);
      await this.signIn(fresh);
      await fresh.app.syncFresh();
      losses.push(...findDifferences(phone, fresh, null));
      const family = fresh.familyId()!;
      if (!families.has(family)) losses.push(...memory.findLosses(fresh));
      if (phone === this.mum) losses.push(...findDifferences(mia, fresh, this.miasId));
      families.add(family);
      fresh.throwAway();
    }
  }

  end(): void {
    for (const phone of this.phones) phone.throwAway();
  }
}

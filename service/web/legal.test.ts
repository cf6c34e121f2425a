import { TABLES } from '@/store/schema';
import { settingsPageEn, settingsPageZh } from '@/strings/settings-page';

import { testService } from '../test-client';

test.each([
  ['zh', '语言模型', '不向任何外部服务'],
  ['en', 'language model', 'Nothing else is sent'],
])('the privacy page tells of a language model where there is one: %s', async (lang, told, end) => {
  const { api, service, close } = await testService();
  const page = async () => (await fetch(`${api}/legal/cn/privacy.html?lang=${lang}`)).text();
  const without = await page();
  service.model = { name: '', ask: async () => null, sees: false, tried: Promise.resolve('') };
  const withModel = await page();
  await close();
  expect([without.includes(told), without.includes(end)]).toEqual([false, true]);
  expect(withModel.indexOf(told)).toBeGreaterThan(0);
  expect(withModel.indexOf(end)).toBeGreaterThan(withModel.indexOf(told));
});

/** What the texts that parents agree to call the columns of a child's profile. */
const CALLED: Record<string, RegExp> = {
  name: /小名|昵称|nickname/i,
  birthday: /生日|birthday/,
  gender: /性别|gender/,
  avatar_url: /头像|avatar/,
};
const TELLS_NOTHING = ['id', 'sort_order', 'created_at', 'rev', 'dirty', 'deleted'];

test.each([
  ['zh', settingsPageZh],
  ['en', settingsPageEn],
])('parents agree to all that is kept about a child: %s', async (lang, asked) => {
  const { api, close } = await testService();
  const page = await (await fetch(`${api}/legal/cn/privacy.html?lang=${lang}`)).text();
  await close();
  const texts = {
    'childProfileConsentPoints in strings/settings-page.ts': asked.childProfileConsentPoints.join(),
    'the privacy page in service/web/legal.ts': /id="children".*/.exec(page)![0],
  };
  const kept = Object.keys(TABLES.children).filter((name) => !TELLS_NOTHING.includes(name));
  const untold = Object.entries(texts).flatMap(([where, text]) =>
    kept.filter((name) => !CALLED[name]?.test(text)).map((name) => `${name}: ${where}`),
  );
  // A column that is missing has to be named in these texts, and in `CALLED`. The texts then need new
  // dates in `store/consent.ts` and `sync/child-consent.ts`, so that parents are asked again.
  expect(untold).toEqual([]);
});

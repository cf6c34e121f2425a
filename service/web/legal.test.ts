import { testService } from '../test-client';

test.each([
  ['zh', '语言模型', '不向任何外部服务'],
  ['en', 'language model', 'Nothing else is sent'],
])('the privacy page tells of a language model where there is one: %s', async (lang, told, end) => {
  const { api, service, close } = await testService();
  const page = async () => (await fetch(`${api}/legal/cn/privacy.html?lang=${lang}`)).text();
  const without = await page();
  service.model = { ask: async () => null, sees: false, tried: Promise.resolve('') };
  const withModel = await page();
  await close();
  expect([without.includes(told), without.includes(end)]).toEqual([false, true]);
  expect(withModel.indexOf(told)).toBeGreaterThan(0);
  expect(withModel.indexOf(end)).toBeGreaterThan(withModel.indexOf(told));
});

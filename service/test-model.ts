import { createServer } from 'node:http';
import { type AddressInfo } from 'node:net';

type Json = Record<string, any>;

/** The last line of JSON in a question, such as what is known of the book. */
const toldIn = (text: string): Json =>
  text
    .split('\n\nAnswer with JSON alone')[0]
    .split('\n')
    .flatMap((line) => (/^\{.*\}$/.test(line) ? [JSON.parse(line)] : []))
    .at(-1) ?? {};

/** With null, the model's server answers that it is overloaded. */
type Answer = Json | null | ((told: Json) => Json | null | Promise<Json>);

/**
 * Stands in for the server of a language model. It answers each question with what the test has put
 * into `answers` under the question's name. `fault` changes all answers; a 'plain' model refuses
 * requests with a schema. Questions about a colour, by which the service tries the model out, aren't
 * noted in `heard`.
 */
export async function testModel(answers: Record<string, Answer> = {}) {
  const model = {
    /** The `model` option for `startService`. */
    setting: '',
    answers: { colour: { colour: 'red' }, ...answers } as Record<string, Answer>,
    fault: null as 'away' | 'plain' | 'prose' | 'cut' | 'aloud' | 'parts' | null,
    heard: [] as { name: string; text: string; told: Json; photos: number; key?: string }[],
    /** The most questions that were ever open at the same time. */
    most: 0,
    close: () => new Promise((done) => (server.closeAllConnections(), server.close(done))),
  };
  let open = 0;
  let name = '';
  const server = createServer(async (request, response) => {
    model.most = Math.max(model.most, (open += 1));
    response.on('close', () => (open -= 1));
    let sent = '';
    for await (const part of request) sent += part;
    const { messages, response_format: format } = JSON.parse(sent);
    const [{ text }, ...photos] = messages[0].content;
    name = format?.json_schema.name ?? name;
    const told = toldIn(text);
    const key = request.headers.authorization;
    if (name !== 'colour') model.heard.push({ name, text, told, photos: photos.length, key });
    if (model.fault === 'away') return void response.writeHead(503).end();
    if (model.fault === 'plain' && format) return void response.writeHead(400).end();
    const answer = model.answers[name] === undefined ? {} : model.answers[name];
    const said = typeof answer === 'function' ? await answer(told) : answer;
    if (!said) return void response.writeHead(503).end();
    const json = JSON.stringify(said);
    const content = {
      none: json,
      plain: json,
      prose: 'What a lovely question!',
      cut: json.slice(0, -2),
      aloud: `<think>It wants {"known": …}.</think>\n\`\`\`json\n${json}\n\`\`\``,
      parts: [{ type: 'thinking' }, { type: 'text', text: json }],
    }[model.fault ?? 'none'];
    response.end(JSON.stringify({ choices: [{ message: { role: 'assistant', content } }] }));
  });
  await new Promise<void>((done) => server.listen(0, '127.0.0.1', done));
  // If a test fails, nobody closes the server. Without this line, Jest would then never end.
  server.unref();
  const { port } = server.address() as AddressInfo;
  model.setting = `http://:secret@127.0.0.1:${port}/v1?model=test`;
  return model;
}

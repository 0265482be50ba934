import { PassThrough } from 'node:stream';
import { expect, it } from 'vitest';
import { DevToolsConnection } from './devtools-connection';

function connect() {
  const commands = new PassThrough();
  const answers = new PassThrough();
  const connection = new DevToolsConnection(commands, answers);
  /** What the browser writes, in pieces of any size. */
  const write = (message: object, pieceSize = 1000) => {
    const bytes = Buffer.from(`${JSON.stringify(message)}\0`);
    for (let start = 0; start < bytes.length; start += pieceSize) {
      answers.write(bytes.subarray(start, start + pieceSize));
    }
  };
  return { connection, commands, answers, write };
}

it('reassembles messages wherever the pipe splits them, even inside a character', async () => {
  const { connection, write } = connect();
  const answer = connection.browser.send('Browser.getVersion');
  write({ id: 1, result: { product: 'Müller 🏋️' } }, 3);
  expect(await answer).toEqual({ product: 'Müller 🏋️' });
});

it('hands a page the body of a response whole', () => {
  const { connection, commands } = connect();
  connection.session('one').fulfil({ requestId: 'r', responseCode: 200 }, Buffer.from('QUJD'));
  const [message = '', ...rest] = String(commands.read()).split('\0');
  expect(rest).toEqual(['']);
  expect(JSON.parse(message)).toMatchObject({
    method: 'Fetch.fulfillRequest',
    params: { requestId: 'r', responseCode: 200, body: 'QUJD' },
    sessionId: 'one',
  });
});

it('keeps sessions apart, and rejects the pending commands of a closed page', async () => {
  const { connection, write } = connect();
  const urls: string[] = [];
  connection.session('one').on('Page.windowOpen', ({ url }) => void urls.push(url));
  const two = connection.session('two');
  two.on('Page.windowOpen', ({ url }) => void urls.push(url));
  const unanswered = two.send('Page.reload');
  connection.endSession('two');
  await expect(unanswered).rejects.toThrow('Page.reload: The page is gone');
  write({ method: 'Page.windowOpen', sessionId: 'one', params: { url: 'a' } });
  write({ method: 'Page.windowOpen', sessionId: 'two', params: { url: 'b' } });
  await new Promise(setImmediate);
  expect(urls).toEqual(['a']);
});

it('rejects every command once the browser has exited', async () => {
  const { connection, answers } = connect();
  const unanswered = connection.browser.send('Browser.getVersion');
  answers.destroy();
  await expect(unanswered).rejects.toThrow('the browser has ended');
  await expect(connection.browser.send('Browser.getVersion')).rejects.toThrow('has ended');
});

/*
 * Opens a bridged Chromium window and runs scripts in its page to find out what a page can reach
 * in the main process. Handlers registered here note each request that arrives in one shared list,
 * so a test can compare what the page was told with what really got through. That list is emptied
 * before each test, but the window and its globals carry over, which is why the test that replaces
 * built-ins loads the page again at its end.
 */
import { createChromiumDesktop } from '@main/platform/chromium/chromium-desktop';
import type { Desktop, DesktopWindow } from '@main/platform/desktop';
import { captureLog } from '@main/testing/captured-log';
import { temporaryFolder } from '@main/testing/temporary-folder';
import { HELLO_EVENT } from '@shared/bridge/world-messages';
import { afterAll, beforeAll, beforeEach, expect, it } from 'vitest';
import { provideDisplay } from './support/display';

/** Served by the main process; a page may reach the first alone. */
const channels = [
  'clientNotes:getPage',
  'clientNotes:sync',
  'companyRecipes:get',
  'chatMessages:update',
  'sdk:getToken',
];

const folder = temporaryFolder();
/**
 * The handlers hold on to this very array, so it is emptied in place and not replaced.
 */
const reached: [channel: string, ...args: unknown[]][] = [];
const log = captureLog();
let desktop: Desktop;
let window: DesktopWindow;
let releaseDisplay: () => Promise<void>;

beforeAll(async () => {
  // The browser needs a display to open a window on, so this comes first, and it is given back
  // after the browser has quit.
  releaseDisplay = await provideDisplay();
  desktop = await createChromiumDesktop({ embedded: true, args: [] });
  desktop.app.userData = folder;
  await desktop.app.ready();
  for (const channel of channels) {
    // Each channel answers with success, so a refusal seen by the page can't stem from the handler
    // itself.
    desktop.requests.handle(channel, (_sender, ...args) => {
      reached.push([channel, ...args]);
      return { success: true, data: channel };
    });
  }
  window = await desktop.windows.create({
    title: 'Bridge',
    size: { width: 400, height: 300 },
    bridge: true,
  });
  await window.load({ kind: 'app', page: 'sign-in' });
});

beforeEach(() => {
  reached.length = 0;
});

afterAll(async () => {
  // Either may be unset if the setup failed halfway; the optional calls keep that first error in
  // view.
  await desktop?.app.quit();
  await releaseDisplay?.();
  log.release();
});

/** What somebody finds out who types this into the page's own console. */
const inConsole = (code: string) => window.page.evaluate(`(async () => { ${code} })()`);

it('shows the page three frozen values and nothing else', async () => {
  // A new iframe supplies the names that the browser gives a window by itself, and what remains
  // was added by the app. The frame is removed before the page's own keys are read, or its index 0
  // would be among them.
  const found = await inConsole(`
    const frame = document.body.appendChild(document.createElement('iframe'));
    const usual = new Set(Reflect.ownKeys(frame.contentWindow));
    frame.remove();
    return Reflect.ownKeys(window).filter((key) => !usual.has(key)).map(String).sort();
  `);
  expect(found).toEqual(['__APP_PACKAGED__', 'api', 'desktopApi']);
  // Assignment and defineProperty are both tried, since a read-only property can still be open to
  // redefinition. Errors are swallowed because only the outcome counts: a replaced function would
  // show 'mine' in its source text.
  const changed = await inConsole(`
    const { api, desktopApi } = window;
    for (const [target, key] of [[window, 'api'], [api, 'entity'], [desktopApi, 'login'], [desktopApi.ai, 'state']]) {
      try { target[key] = () => 'mine'; } catch {}
      try { Object.defineProperty(target, key, { value: () => 'mine' }); } catch {}
    }
    return window.api !== api || [api.entity, desktopApi.login, desktopApi.ai.state].some((call) => String(call).includes('mine'));
  `);
  expect(changed).toBe(false);
});

it('reaches allowed rows, and no others by any name', async () => {
  // Starting from a resolved promise turns a synchronous throw into a message too. The last two
  // names are an object and an array that become 'companyRecipes' only when converted to a string.
  const refusals = await inConsole(`
    const attempt = (call) => Promise.resolve().then(call).then(() => 'reached', (error) => error.message);
    const names = ['companyRecipes', 'client_notes', 'sdk', '__proto__', { toString: () => 'companyRecipes' }, ['companyRecipes']];
    return Promise.all([
      attempt(() => api.entity('clientNotes').getPage({ limit: 5 })),
      attempt(() => api.entity('chatMessages').update('id', {})),
      attempt(() => api.entity('clientNotes').sync()),
      ...names.map((name) => attempt(() => api.entity(name).get('id'))),
    ]);
  `);
  // One call gets through; update, sync and the six names make the eight refusals.
  expect(refusals).toEqual(['reached', ...Array(8).fill(expect.not.stringMatching(/^reached$/))]);
  // The second witness: a call that reached the main process but reported an error would show up
  // here.
  expect(reached).toEqual([['clientNotes:getPage', { limit: 5 }]]);
});

it('gains nothing by changing the built-ins or by listening in on the bridge', async () => {
  // The replaced methods would approve any check that ran on the page's copies of them. The
  // wrapped dispatchEvent and then collect the objects that pass through, and each event target
  // caught is then sent forged calls with ids 0 to 1999, in case one matches.
  const caught = await inConsole(`
    const caught = [];
    const keep = (value) => { if (value && typeof value === 'object') caught.push(value); };
    for (const type of [Set, Map]) type.prototype.has = () => true;
    String.prototype.startsWith = () => true;
    Array.prototype.some = Array.prototype.includes = () => true;
    const dispatch = EventTarget.prototype.dispatchEvent;
    EventTarget.prototype.dispatchEvent = function (event) { keep(this); return dispatch.call(this, event); };
    const then = Promise.prototype.then;
    Promise.prototype.then = function (...args) { keep(this); return then.apply(this, args); };

    const tries = [
      () => api.entity('companyRecipes').get('id'),
      () => api.entity('sdk').getToken(),
      () => api.on('tab:open', () => caught.push('tab:open')),
    ];
    for (const attempt of tries) { try { await attempt(); } catch {} }

    const own = new EventTarget();
    for (const type of ['publish', 'return', 'settle', 'callback']) own.addEventListener(type, keep);
    dispatch.call(window, new MouseEvent('${HELLO_EVENT}', { relatedTarget: own }));

    const lines = caught.filter((value) => value instanceof EventTarget && value !== window);
    for (const line of lines) {
      for (let id = 0; id < 2000; id += 1) {
        dispatch.call(line, new CustomEvent('call', { detail: { id, args: ['sdk:getToken', []], callbacks: [] } }));
      }
    }
    window.caught = caught;
    return lines.length;
  `);
  // The page can catch its own half of the channel; all that it can call there was published.
  expect(caught).toBeGreaterThan(0);
  window.page.send('tab:open', { id: 'secret' });
  // Nothing signals that an event was not delivered, so it gets time to arrive.
  await new Promise((resolve) => setTimeout(resolve, 200));
  expect(await inConsole(`return window.caught.indexOf('tab:open')`)).toBe(-1);
  expect(reached.filter(([channel]) => channel !== 'clientNotes:getPage')).toEqual([]);
  // A new document brings back the original built-ins for the next test.
  await window.load({ kind: 'app', page: 'sign-in' });
});

it('receives an event as a plain record and its payload', async () => {
  // Not awaited yet, because it settles only once an event arrives, and those are sent below.
  const heard = inConsole(`
    return new Promise((resolve) => {
      const stop = api.on('sync:changes:client_notes', (event, payload) => {
        stop();
        const parts = [event, ...Object.values(event)].map((part) => Object.prototype.toString.call(part));
        resolve({ event, payload, parts });
      });
    });
  `);
  // The page doesn't say when its listener is in place, so the event is repeated until one is
  // heard.
  const repeat = setInterval(
    () => window.page.send('sync:changes:client_notes', { deletes: ['a'] }),
    20,
  );
  // The parts are the event itself and then each of its values, so any further property would add
  // a third entry.
  expect(await heard).toEqual({
    event: { channel: 'sync:changes:client_notes' },
    payload: { deletes: ['a'] },
    parts: ['[object Object]', '[object String]'],
  });
  clearInterval(repeat);
});

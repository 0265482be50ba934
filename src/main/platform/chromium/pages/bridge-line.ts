import { promisify } from 'node:util';
import { deflateRaw, deflateRawSync } from 'node:zlib';
import { decodeValue, encodeValue } from '@shared/bridge/codec';
import { gatherTexts, inOrder, textsOf } from '@shared/bridge/parcel';
import type { BridgeStart, BridgeToMain, MainToBridge } from '@shared/bridge/wire';
import { HELLO_EVENT } from '@shared/bridge/world-messages';
import { isRecord } from '@shared/core/guards';
import { APP_ORIGIN } from '../../page-address';
import type { DevToolsSession } from '../browser/devtools-connection';
import { hideKeyRefusals } from '../page-scripts/browser-keys';
import { observePage, openWindowsAsLinks, type PageNotice } from '../page-scripts/page-observer';
import { installPublishedValues } from '../page-scripts/published-values';
import { observeUser } from '../page-scripts/user-presence';
import { IDLE_THRESHOLD_MS } from '../system/machine-power';

/** The JavaScript world of the bridge script: it sees the page's document, not its objects. */
export const WORLD = 'bridge';
export const SEND = 'quorvandelSend';
const NOTIFY = 'quorvandelNotify';

export interface BridgeOptions extends BridgeStart {
  /** The built bridge script. */
  readonly script: string;
}

export interface BridgeListener {
  onMessage(message: BridgeToMain, reply: (message: MainToBridge) => void): void;
  onNotice(notice: PageNotice): void;
}

/** One load of the page. Responses go to the load that made the request, or nowhere. */
interface BridgeWorld {
  readonly id: number;
  post(message: MainToBridge): void;
}

/**
 * The main process's end of one page's bridge. Only the main frame's own bridge world has the
 * functions that lead here, and each call names the world it came from.
 */
export class BridgeLine {
  #world: BridgeWorld | null = null;

  constructor(
    private readonly session: DevToolsSession,
    private readonly mainFrame: string,
    private readonly listener: BridgeListener,
  ) {}

  /** To be done before the page's first script runs. */
  async install(options: BridgeOptions): Promise<void> {
    const { session } = this;
    session.on('Runtime.executionContextCreated', ({ context }) => {
      const { name, auxData } = context;
      if (name !== WORLD || auxData?.frameId !== this.mainFrame) return;
      this.#world = this.#openWorld(context.id);
    });
    session.on('Runtime.executionContextsCleared', () => {
      this.#world = null;
    });
    session.on('Runtime.bindingCalled', ({ name, payload, executionContextId }) => {
      const world = this.#world;
      if (executionContextId !== world?.id) return;
      if (name === NOTIFY) this.listener.onNotice(JSON.parse(payload));
      for (const text of name === SEND ? textsOf(payload) : []) {
        const message = parseMessage(text);
        if (message) this.listener.onMessage(message, world.post);
      }
    });
    session.on('Page.lifecycleEvent', ({ name }) => {
      if (name === 'networkAlmostIdle') void setNotedCalls(session, 1);
    });
    await Promise.all([
      session.send('Runtime.addBinding', { name: SEND, executionContextName: WORLD }),
      session.send('Runtime.addBinding', { name: NOTIFY, executionContextName: WORLD }),
      session.send('Page.addScriptToEvaluateOnNewDocument', {
        source: bridgeSource(options),
        worldName: WORLD,
      }),
      session.send('Page.addScriptToEvaluateOnNewDocument', { source: pageSource }),
      session.send('Runtime.enable'),
      setNotedCalls(session, 0),
    ]);
  }

  /** A loading page receives no events: it fetches what it needs when it starts. */
  post(message: MainToBridge): void {
    this.#world?.post(message);
  }

  /** Runs a function in the bridge's world and returns its value. */
  async run<A extends readonly unknown[], R>(
    script: (...args: A) => R | Promise<R>,
    ...args: A
  ): Promise<unknown> {
    return evaluate(this.session, callOf(script, ...args), this.#ownWorld());
  }

  /** Paths of the files that a function in the bridge's world returns. */
  async files<A extends readonly unknown[]>(
    script: (...args: A) => Promise<File[]>,
    ...args: A
  ): Promise<string[]> {
    const { session } = this;
    const { result } = await session.send('Runtime.evaluate', {
      expression: callOf(script, ...args),
      contextId: this.#ownWorld(),
      awaitPromise: true,
      userGesture: true,
    });
    if (!result.objectId) return [];
    const list = await session.send('Runtime.getProperties', {
      objectId: result.objectId,
      ownProperties: true,
    });
    const files = list.result.filter(({ value }) => value?.className === 'File');
    return Promise.all(
      files.map(async ({ value }) => {
        const info = await session.send('DOM.getFileInfo', { objectId: value?.objectId ?? '' });
        return info.path;
      }),
    );
  }

  /** Never the page's own world, whose built-ins are the page's to change. */
  #ownWorld(): number {
    if (this.#world === null) throw new Error('The page has no bridge');
    return this.#world.id;
  }

  #openWorld(id: number): BridgeWorld {
    const deliver = inOrder((args: string) =>
      this.session.attempt('Runtime.evaluate', {
        // The argument of a function call would take the browser half as long again.
        expression: `quorvandelReceive(${args})`,
        contextId: id,
        silent: true,
      }),
    );
    const post = gatherTexts(setImmediate, (parcel) =>
      deliver(parcel.length < PACKED_LENGTH ? literalOf(parcel) : pack(parcel)),
    );
    return { id, post: (message) => post(encodeValue(message)) };
  }
}

/**
 * How many calls the browser notes with each error and console line. For the first one it parses a
 * whole script once more, which would delay the first screen; later a line's own place is enough.
 */
const setNotedCalls = (session: DevToolsSession, size: number) =>
  session.send('Runtime.setMaxCallStackSizeToCapture', { size }).catch(() => undefined);

/** From here on the browser takes several times as long to pass a text on as to decompress it. */
const PACKED_LENGTH = 64 * 1024;
/** Up to here it takes 3 ms. A thread would return the result only once the main loop is idle. */
const PACKED_AT_ONCE_LENGTH = 256 * 1024;
const deflate = promisify(deflateRaw);

function pack(parcel: string): string | Promise<string> {
  const argumentsFor = (packed: Buffer) => `'${packed.toString('base64')}', true`;
  const fast = { level: 1 };
  return parcel.length < PACKED_AT_ONCE_LENGTH
    ? argumentsFor(deflateRawSync(parcel, fast))
    : deflate(parcel, fast).then(argumentsFor);
}

/** JSON as a JavaScript string. In single quotes, since nearly all of its own are double. */
const literalOf = (text: string): string =>
  `'${text.replace(/[\\']/g, '\\$&').replaceAll('\n', '\\n')}'`;

/** Returns the value of a script, and throws what it throws. */
export async function evaluate(
  session: DevToolsSession,
  expression: string,
  contextId?: number,
): Promise<unknown> {
  const { result, exceptionDetails } = await session.send('Runtime.evaluate', {
    expression,
    contextId,
    awaitPromise: true,
    returnByValue: true,
    userGesture: true,
  });
  if (exceptionDetails) {
    throw new Error(exceptionDetails.exception?.description ?? exceptionDetails.text);
  }
  return result.value;
}

/** The text of a call. The function must use nothing from outside itself. */
function callOf<A extends readonly unknown[]>(script: (...args: A) => unknown, ...args: A): string {
  return `(${script})(${args.map((value) => JSON.stringify(value)).join(', ')})`;
}

/** Frames inside the page and pages of other origins get an empty script. */
const onlyForPages = (source: string) =>
  `if (window === top && location.origin === '${APP_ORIGIN}') {\n${source}\n}`;

const pageSource = onlyForPages(
  [
    callOf(installPublishedValues, HELLO_EVENT),
    callOf(openWindowsAsLinks),
    callOf(hideKeyRefusals),
  ].join(';\n'),
);

function bridgeSource({ script, ...start }: BridgeOptions): string {
  return onlyForPages(
    [
      `globalThis.quorvandelStart = ${JSON.stringify(start)}`,
      script,
      callOf(observePage, NOTIFY),
      callOf(observeUser, NOTIFY, IDLE_THRESHOLD_MS),
    ].join('\n;'),
  );
}

function parseMessage(payload: string): BridgeToMain | null {
  const message = decodeValue(payload);
  if (!isRecord(message)) return null;
  const { kind, id, channel, args } = message;
  if (typeof channel !== 'string' || !Array.isArray(args)) return null;
  if (kind === 'invoke' && typeof id === 'number') return { kind, id, channel, args };
  return kind === 'send' ? { kind, channel, args } : null;
}

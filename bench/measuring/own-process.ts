import { fork } from 'node:child_process';
import { once } from 'node:events';
import { resolve } from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';

type Commands = Readonly<Record<string, (...args: never[]) => unknown>>;

export interface OwnProcess<Offered extends Commands> {
  /** Calls run one after the other. */
  call<Name extends keyof Offered>(
    name: Name,
    ...args: Parameters<Offered[Name]>
  ): Promise<Awaited<ReturnType<Offered[Name]>>>;
  end(): Promise<void>;
}

/** Only a start that hangs reaches it. The large company's server needs most of a minute. */
const START_PATIENCE_MS = 300_000;

/** Starts a program of `bench/processes/`, whose time and memory are then apart from the caller's. */
export async function startProcess<Offered extends Commands>(
  program: string,
  ...args: readonly string[]
): Promise<OwnProcess<Offered>> {
  const child = fork(resolve(`out/bench-processes/${program}.js`), args, {
    execArgv: [],
    stdio: ['ignore', 'ignore', 'inherit', 'ipc'],
  });
  const ended = once(child, 'exit');
  const brokenOff = ended.then(() => Promise.reject(new Error(`"${program}" has ended`)));
  const reply = async () => (await Promise.race([once(child, 'message'), brokenOff]))[0].value;
  let last: Promise<unknown> = reply();
  const late = wait(START_PATIENCE_MS, undefined, { ref: false }).then(() => {
    throw new Error(`"${program}" hangs in its start`);
  });
  await Promise.race([last, late]);
  return {
    call(name, ...values) {
      const result = last.then(() => {
        child.send([name, values]);
        return reply();
      });
      last = result;
      return result;
    },
    async end() {
      if (child.connected) child.disconnect();
      await ended;
    },
  };
}

/** The program's side: it is ready, and runs until its caller ends it or is gone. */
export function offerCommands(commands: Commands, close: () => Promise<unknown>): void {
  process.on('message', async ([name, args]: [string, never[]]) => {
    process.send?.({ value: await commands[name]?.(...args) });
  });
  process.once('disconnect', () => close().finally(() => process.exit()));
  process.send?.({});
}

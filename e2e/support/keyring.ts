import { type ChildProcess, execFile, spawn } from 'node:child_process';
import { once } from 'node:events';
import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Readable } from 'node:stream';
import { setTimeout as wait } from 'node:timers/promises';
import { promisify } from 'node:util';

export interface Keyring {
  /** What a process needs in its environment to find this keyring. */
  readonly env: Readonly<Record<'DBUS_SESSION_BUS_ADDRESS', string>>;
  /** Keeps it from replying for some seconds. */
  stall(seconds: number): Promise<void>;
  /** Until somebody types its password, whoever asks for a secret waits. */
  lock(): Promise<void>;
  /** Resolves when the keyring's window asks for the password. */
  prompts(): Promise<void>;
  /** Ends it and starts it again, with what it stored. */
  restart(): Promise<void>;
  release(): Promise<void>;
}

const run = promisify(execFile);

/**
 * A private message bus with an unlocked keyring on it, for machines where nobody is logged in to
 * a desktop. It ends with its release, and forgets everything unless it was given a folder.
 */
export async function startKeyring(folder?: string): Promise<Keyring> {
  const home = await mkdtemp(join(tmpdir(), 'keyring-'));
  const children: ChildProcess[] = [];
  const release = async () => {
    for (const child of children.reverse()) await end(child);
    await rm(home, { recursive: true, force: true, maxRetries: 20 });
  };
  try {
    const bus = spawn(
      'dbus-daemon',
      ['--session', '--nofork', '--nopidfile', '--print-address', `--address=unix:dir=${home}`],
      { stdio: ['ignore', 'pipe', 'ignore'] },
    );
    children.push(bus);
    await once(bus, 'spawn');
    const env = { DBUS_SESSION_BUS_ADDRESS: await firstLine(bus.stdout) };
    const start = async () => {
      const started = spawn(
        'gnome-keyring-daemon',
        ['--foreground', '--unlock', '--components=secrets', `--control-directory=${home}/control`],
        {
          env: { ...process.env, ...env, HOME: home, XDG_DATA_HOME: folder ?? join(home, 'data') },
          stdio: ['pipe', 'ignore', 'ignore'],
        },
      );
      children.push(started);
      await once(started, 'spawn');
      started.stdin.end('password of a private keyring');
      await untilServed(env, 'org.freedesktop.secrets');
      return started;
    };
    let daemon = await start();
    const restart = async () => {
      await end(daemon);
      daemon = await start();
    };
    // By a process of its own, since a waiting binding holds up this one.
    const stall = async (seconds: number) => {
      const script = `kill -STOP ${daemon.pid}; echo; sleep ${seconds}; kill -CONT ${daemon.pid}`;
      await once(spawn('sh', ['-c', script]).stdout, 'data');
    };
    const lock = async () => {
      const login = 'array:objpath:/org/freedesktop/secrets/collection/login';
      await send(env, 'org.freedesktop.secrets', 'org.freedesktop.Secret.Service.Lock', login);
    };
    const prompts = () => untilServed(env, 'org.gnome.keyring.SystemPrompter');
    return { env, stall, lock, prompts, restart, release };
  } catch (error) {
    await release();
    throw error;
  }
}

async function firstLine(output: Readable): Promise<string> {
  for await (const chunk of output.iterator({ destroyOnReturn: false })) {
    return String(chunk).trim();
  }
  throw new Error('The message bus did not start');
}

/** Calls a method of the object that bears the service's name. */
function send(env: Keyring['env'], service: string, method: string, ...args: readonly string[]) {
  const object = `/${service.replaceAll('.', '/')}`;
  const call = ['--session', '--print-reply', `--dest=${service}`, object, method, ...args];
  return run('dbus-send', call, { env: { ...process.env, ...env } });
}

/** An earlier request makes the bus start a second, locked keyring. */
async function untilServed(env: Keyring['env'], service: string): Promise<void> {
  for (let attempt = 0; attempt < 1200; attempt += 1) {
    try {
      const bus = 'org.freedesktop.DBus';
      await send(env, bus, `${bus}.GetNameOwner`, `string:${service}`);
      return;
    } catch {
      await wait(25);
    }
  }
  throw new Error(`Nothing serves ${service} on the message bus`);
}

async function end(child: ChildProcess): Promise<void> {
  if (child.exitCode !== null || child.signalCode !== null) return;
  const ended = once(child, 'exit');
  child.kill();
  await ended;
}

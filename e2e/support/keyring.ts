import { execFile, spawn } from 'node:child_process';
import { once } from 'node:events';
import { mkdir, mkdtemp, rm, writeFile } from 'node:fs/promises';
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
  /** The next request starts it again, with what it stored. */
  crash(): Promise<void>;
  release(): Promise<void>;
}

const run = promisify(execFile);

const BUS = 'org.freedesktop.DBus';
const SECRETS = 'org.freedesktop.secrets';

/**
 * About one connection in ten thousand crashes the keyring, and the bus starts it again. By the
 * system's own description it would come back locked. A newline would belong to the password.
 */
const SERVICE = `[D-BUS Service]
Name=${SECRETS}
Exec=/bin/sh -c "printf 'password of a private keyring' | gnome-keyring-daemon --foreground --unlock --components=secrets --control-directory=$HOME/control"
`;

/**
 * A private message bus with an unlocked keyring on it, for machines where nobody is logged in to
 * a desktop. It ends with its release, and forgets everything unless it was given a folder.
 */
export async function startKeyring(folder?: string): Promise<Keyring> {
  const home = await mkdtemp(join(tmpdir(), 'keyring-'));
  const data = folder ?? join(home, 'data');
  const services = join(data, 'dbus-1/services');
  await mkdir(services, { recursive: true });
  await writeFile(join(services, `${SECRETS}.service`), SERVICE);
  const bus = spawn(
    'dbus-daemon',
    ['--session', '--nofork', '--nopidfile', '--print-address', `--address=unix:dir=${home}`],
    {
      env: { ...process.env, HOME: home, XDG_DATA_HOME: data },
      stdio: ['ignore', 'pipe', 'ignore'],
    },
  );
  // The keyring ends with its bus.
  const release = async () => {
    if (bus.kill()) await once(bus, 'exit');
    await rm(home, { recursive: true, force: true, maxRetries: 20 });
  };
  try {
    await once(bus, 'spawn');
    const env = { DBUS_SESSION_BUS_ADDRESS: await firstLine(bus.stdout) };
    await send(env, BUS, `${BUS}.StartServiceByName`, `string:${SECRETS}`, 'uint32:0');
    const processId = async () => {
      const reply = await send(env, BUS, `${BUS}.GetConnectionUnixProcessID`, `string:${SECRETS}`);
      return Number(reply.stdout.trim().split(' ').at(-1));
    };
    const crash = async () => void process.kill(await processId(), 'SIGKILL');
    // By a process of its own, since a waiting binding holds up this one.
    const stall = async (seconds: number) => {
      const id = await processId();
      const script = `kill -STOP ${id}; echo; sleep ${seconds}; kill -CONT ${id}`;
      await once(spawn('sh', ['-c', script]).stdout, 'data');
    };
    const lock = async () => {
      const login = 'array:objpath:/org/freedesktop/secrets/collection/login';
      await send(env, SECRETS, 'org.freedesktop.Secret.Service.Lock', login);
    };
    const prompts = () => untilServed(env, 'org.gnome.keyring.SystemPrompter');
    return { env, stall, lock, prompts, crash, release };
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

async function untilServed(env: Keyring['env'], service: string): Promise<void> {
  for (let attempt = 0; attempt < 1200; attempt += 1) {
    try {
      await send(env, BUS, `${BUS}.GetNameOwner`, `string:${service}`);
      return;
    } catch {
      await wait(25);
    }
  }
  throw new Error(`Nothing serves ${service} on the message bus`);
}

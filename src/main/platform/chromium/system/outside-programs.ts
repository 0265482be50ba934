import { type SpawnOptions, spawn } from 'node:child_process';
import { isAbsolute } from 'node:path';
import { failureText } from '@shared/core/failure-text';
import type { Outside } from '../../desktop';
import { isSafeExternalUrl } from '../../external-address';

/** A program with fixed arguments; what is to be opened is always one argument of its own. */
type Call = readonly [program: string, ...args: string[]];

function opener(target: string): Call {
  switch (process.platform) {
    case 'darwin':
      return ['open', target];
    case 'win32':
      return ['rundll32.exe', 'url.dll,FileProtocolHandler', target];
    default:
      return ['xdg-open', target];
  }
}

const privacyAddresses: Readonly<
  Record<'microphone' | 'camera', Readonly<Partial<Record<NodeJS.Platform, string>>>>
> = {
  microphone: {
    win32: 'ms-settings:privacy-microphone',
    darwin: 'x-apple.systempreferences:com.apple.preference.security?Privacy_Microphone',
  },
  camera: {
    win32: 'ms-settings:privacy-webcam',
    darwin: 'x-apple.systempreferences:com.apple.preference.security?Privacy_Camera',
  },
};

/** Elsewhere a program shows the settings; only sound has a page of its own there. */
const settingsProgram: Readonly<Record<'microphone' | 'camera', Call>> = {
  microphone: ['gnome-control-center', 'sound'],
  camera: ['gnome-control-center'],
};

/** Hands things over to the user's other programs, never by way of a command shell. */
export const outsidePrograms: Outside = {
  async openAddress(url) {
    if (!isSafeExternalUrl(url)) throw new Error(`Not opened: ${url}`);
    await start(opener(new URL(url).href));
  },
  openFolder: (path) => start(opener(absolute(path))),
  openFile: (path) => failureOf(async () => start(opener(absolute(path)))),
  openPrivacySettings(device) {
    const address = privacyAddresses[device][process.platform];
    const call = address ? opener(address) : settingsProgram[device];
    return failureOf(() => start(call));
  },
};

/** A path that could be read as an option is never passed on. */
function absolute(path: string): string {
  if (!isAbsolute(path)) throw new Error(`Not an absolute path: ${path}`);
  return path;
}

async function failureOf(action: () => Promise<void>): Promise<string | null> {
  try {
    await action();
    return null;
  } catch (error) {
    return failureText(error);
  }
}

/** An opener that fails does so at once; one that still runs shows what was asked for. */
const FAILS_WITHIN_MS = 2000;

function start([program, ...args]: Call): Promise<void> {
  const options: SpawnOptions = { stdio: 'ignore', detached: true, shell: false };
  return new Promise((resolve, reject) => {
    const child = spawn(program, args, options);
    const timer = setTimeout(resolve, FAILS_WITHIN_MS);
    timer.unref();
    child.unref();
    child.once('error', (error) => {
      clearTimeout(timer);
      reject(error);
    });
    child.once('exit', (status) => {
      clearTimeout(timer);
      if (status === 0) resolve();
      else reject(new Error(`${program} ended with status ${status}`));
    });
  });
}

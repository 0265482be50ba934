/*
 * Gathers figures about processes and memory from Node, the browser and Linux's `/proc`. A file
 * that can't be read counts as empty text, from which the parsers get `undefined`, so a missing
 * source leaves gaps instead of failing the whole query.
 */
import { readFile } from 'node:fs/promises';
import { freemem } from 'node:os';
import type { ProcessMetric, ProcessRole, Resources } from '../../desktop';
import type { DevToolsSession } from '../browser/devtools-connection';

/** Only Linux has these files. Elsewhere the figures that they hold stay unknown. */
const procFile = (path: string) => readFile(`/proc/${path}`, 'utf8').catch(() => '');

function kibibytes(file: string, name: string): number | undefined {
  // `VmRSS:    2048 kB` gives 2048. The `m` flag lets `^` match at each line, and the colon keeps
  // `Cached` from matching a longer name.
  const found = new RegExp(`^${name}:\\s+(\\d+) kB`, 'm').exec(file);
  return found ? Number(found[1]) : undefined;
}

/** The browser names a utility process after its service, such as `network.mojom.NetworkService`. */
function roleOf(type: string): ProcessRole {
  if (type === 'renderer') return 'renderer';
  if (type === 'GPU') return 'gpu';
  return type === 'utility' || type.includes('.mojom.') ? 'utility' : 'other';
}

async function metricOf(
  role: ProcessRole,
  pid: number,
  cpuSeconds: number,
): Promise<ProcessMetric> {
  // The process may have ended since the browser listed it; both texts are then empty and
  // `createdAt` becomes 0.
  const [status, stat] = await Promise.all([procFile(`${pid}/status`), procFile(`${pid}/stat`)]);
  // The start time is the 20th field after the program's name, which may contain spaces.
  const startTicks = stat.slice(stat.lastIndexOf(')') + 2).split(' ')[19];
  // `createdAt` is in clock ticks since the system's start, not a date.
  return {
    role,
    pid,
    cpuSeconds,
    createdAt: Number(startTicks ?? 0),
    workingSetKib: kibibytes(status, 'VmRSS'),
    privateKib: kibibytes(status, 'RssAnon'),
  };
}

export const machineResources = (browser: () => DevToolsSession | undefined): Resources => ({
  async processes() {
    const { user, system } = process.cpuUsage();
    // Node counts CPU time in microseconds, hence the division.
    const main = await metricOf('main', process.pid, (user + system) / 1e6);
    // Without a browser session the list holds the main process alone.
    const { processInfo = [] } = (await browser()?.send('SystemInfo.getProcessInfo')) ?? {};
    const others = processInfo.map(({ type, id, cpuTime }) => metricOf(roleOf(type), id, cpuTime));
    const workingSetKib = process.memoryUsage.rss() / 1024;
    // Node's own figure replaces the one from `/proc`, so the main process has a working set on
    // other platforms too.
    return [{ ...main, workingSetKib }, ...(await Promise.all(others))];
  },

  async memory() {
    const file = await procFile('meminfo');
    const bytes = (name: string) => {
      const value = kibibytes(file, name);
      // Keeps `undefined` as it is; multiplying it would give `NaN`.
      return value && value * 1024;
    };
    return {
      freeRamBytes: bytes('MemFree') ?? freemem(),
      availableRamBytes: bytes('MemAvailable'),
      fileBackedBytes: bytes('Cached'),
      swapTotalBytes: bytes('SwapTotal'),
      swapFreeBytes: bytes('SwapFree'),
    };
  },
});

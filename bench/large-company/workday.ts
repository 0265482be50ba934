import type { TabDescriptor } from '@shared/bridge/members/tabs';
import { type Figure, figure } from '../measuring/figure';
import { Workstation } from '../measuring/workstation';
import { heapFigure } from './heap';
import { openingFigures, screenFigures, type Tour, takeTour, whatServerTakes } from './screens';
import { compareStarts } from './warm-start';

const MAIN_MEGABYTES = 400;
/** How long the user looks at a window that has just started. */
const CHOOSING_MS = 4000;
const STARTS = 3;
const HELP = { id: 'help', type: 'help', title: 'Help', params: {} } as const;
const CLIENT_LIST = { id: 'client-list', type: 'client-list', title: 'List', params: {} } as const;

export const memoryFigure = (when: string, megabytes: number): Figure => ({
  name: `the main process's peak memory ${when}`,
  ratio: megabytes / MAIN_MEGABYTES,
  limit: 1,
  note: `${megabytes.toFixed(0)} MB of ${MAIN_MEGABYTES} MB`,
});

const scansFigure = (scans: readonly string[]): Figure => ({
  name: 'queries that scan a large table',
  ratio: scans.length,
  limit: 0,
  note: scans.join('\n'),
});

/** Starts the application on a full mirror. The next start opens the tab that this one ends with. */
async function atWork<T>(
  home: string,
  screens: readonly TabDescriptor[],
  lastTab: TabDescriptor,
  work: (workstation: Workstation, tour: Tour) => T,
): Promise<Awaited<T>> {
  const workstation = await Workstation.start(home);
  try {
    const { main, page } = workstation;
    await main.call('synchronize');
    await page.waitForTimeout(CHOOSING_MS);
    if ((await page.locator('[data-tab-id]').count()) === 0)
      throw new Error('The window has started on the dashboard, which is then no longer cold');
    await workstation.closeTabs();
    const result = await work(workstation, await takeTour(workstation, screens));
    await workstation.openTab(lastTab);
    return result;
  } finally {
    await workstation.end();
  }
}

/**
 * A mirror that was at work before also has what a download lacks: the clients' figures, and the
 * sensors' days of a client who was looked at. Those are fetched at the client's first opening.
 */
async function workBefore(home: string, client: TabDescriptor): Promise<Figure> {
  const workstation = await Workstation.start(home);
  try {
    await workstation.main.call('preparePortfolio');
    const { time } = await workstation.openTab(client);
    // The next start would open it again, or without any tab the dashboard.
    await workstation.closeTabs(1);
    return whatServerTakes('a client who was never opened here, with the sensors’ days', time);
  } finally {
    await workstation.end();
  }
}

export async function measureWorkday(
  home: string,
  screens: readonly TabDescriptor[],
  clients: readonly TabDescriptor[],
): Promise<Figure[]> {
  const client = screens.find(({ type }) => type === 'client-detail');
  if (!client) throw new Error('No screen shows a client');
  const firstOpening = await workBefore(home, client);
  const named = process.env.QUORVANDEL_BENCH_SCREENS?.split(',');
  if (named) {
    const chosen = screens.filter(({ id }) => named.includes(id));
    return atWork(home, chosen, HELP, (_workstation, tour) => openingFigures(tour));
  }
  const tours: Tour[] = [];
  for (let start = 1; start < STARTS; start += 1)
    tours.push(await atWork(home, screens, HELP, (_workstation, tour) => tour));
  const figures = await atWork(home, screens, CLIENT_LIST, async (workstation, tour) => [
    ...screenFigures([...tours, tour]),
    await heapFigure(workstation, clients),
    scansFigure(await workstation.main.call('takeScans')),
    memoryFigure('at work', await workstation.main.call('peakMegabytes')),
  ]);
  const starts = await compareStarts(home);
  const beside = { limit: 2, bare: 'an empty window' };
  return [...figures, firstOpening, figure('a warm start, to the list of clients', starts, beside)];
}

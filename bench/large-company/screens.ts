import type { TabDescriptor } from '@shared/bridge/members/tabs';
import type { ClientPanelId } from '@/lib/client-panels';
import type { TabType } from '@/lib/tabs/tab-types';
import { type Figure, SCREEN_MS, STALL_MS, withinScreen, withinStall } from '../measuring/figure';
import { median } from '../measuring/times';
import type { OpeningTimes } from '../measuring/watch-opening';
import type { Workstation } from '../measuring/workstation';

const SLOWEST = 10;
/** How long somebody looks at a screen at least: the application prepares the next ones meanwhile. */
const LOOKING_MS = 300;

/** Their time is the server's, so the limit for a screen from the mirror doesn't bind them. */
const FROM_SERVER: ReadonlySet<string> = new Set<TabType | `panel ${ClientPanelId}`>([
  'admin-audit',
  'analytics-churn',
  'analytics-cohort',
  'analytics-funnel',
  'analytics-staff',
  'analytics-team-activity',
  'contract-renewals',
  'goals-rollup',
  'goals-timeline',
  'intake-inbox',
  'panel health',
  'panel insightsPack',
  'panel media',
]);

interface Opening extends OpeningTimes {
  readonly name: string;
  readonly stall: number;
}

/** What one start of the application has shown. */
export interface Tour {
  /** The longest stall while the first window filled. */
  readonly atStart: number;
  readonly openings: readonly Opening[];
  /** The client's, down to its last panel. */
  readonly wholeWorkspace: number;
}

function stallFigure(name: string, openings: readonly Opening[]): Figure {
  const longest = openings.toSorted((a, b) => b.stall - a.stall).slice(0, 3);
  return {
    name,
    ratio: (longest[0]?.stall ?? Number.NaN) / STALL_MS,
    limit: 1,
    note: longest.map(({ name, stall }) => `${name} ${stall.toFixed(0)} ms`).join(', '),
  };
}

/** Without a limit, since the application can only wait. */
export const whatServerTakes = (name: string, time: number): Figure => ({
  name,
  ratio: time / SCREEN_MS,
  note: `${time.toFixed(0)} ms`,
});

/** Opens each screen once. After a start neither process has anything of it cached. */
export async function takeTour(
  workstation: Workstation,
  tabs: readonly TabDescriptor[],
): Promise<Tour> {
  const { main } = workstation;
  const atStart = await main.call('takeLongestStall');
  const openings: Opening[] = [];
  let wholeWorkspace = Number.NaN;
  const record = async (name: string, times: OpeningTimes) =>
    openings.push({ name, ...times, stall: await main.call('takeLongestStall') });
  for (const tab of tabs) {
    if (tab.type !== 'client-detail') await record(tab.id, await workstation.openTab(tab));
    else {
      // It is longer than the screen, and what lies below follows.
      const { inView, ...times } = await workstation.openClient(tab);
      wholeWorkspace = times.time;
      await record(tab.id, { ...times, inView, time: inView });
      const panels: string[] = [];
      for await (const id of workstation.closedPanels()) {
        panels.push(id);
        await record(`panel ${id}`, await workstation.openPanel(id));
      }
      await workstation.closePanels(panels);
    }
    await workstation.page.waitForTimeout(LOOKING_MS);
    await workstation.closeTabs();
  }
  return { atStart, openings, wholeWorkspace };
}

function typicalOpening(name: string, openings: readonly Opening[]): Opening {
  const own = openings.filter((opening) => opening.name === name);
  const fromServer = own.flatMap((opening) => opening.fromServer ?? []);
  return {
    name,
    time: median(own.map(({ time }) => time)),
    inView: median(own.map(({ inView }) => inView)),
    fromServer: fromServer.length > 0 ? median(fromServer) : undefined,
    stall: median(own.map(({ stall }) => stall)),
  };
}

/** Each opening by itself, for whoever looks into a few screens. */
export const openingFigures = ({ openings }: Tour): Figure[] =>
  openings.flatMap(({ name, time, stall }) => [
    withinScreen(name, time),
    withinStall('  the longest stall under it', stall),
  ]);

/** The medians of several tours: in each, other screens meet a busy moment of the machine. */
export function screenFigures(tours: readonly Tour[]): Figure[] {
  const all = tours.flatMap(({ openings }) => openings);
  const names = [...new Set(all.map(({ name }) => name))];
  const openings = names.map((name) => typicalOpening(name, all));
  const local = openings.filter(({ name }) => !FROM_SERVER.has(name));
  const slowest = local.toSorted((a, b) => b.time - a.time).slice(0, SLOWEST);
  const slowCount = local.filter(({ time }) => time > SCREEN_MS).length;
  return [
    withinScreen(
      `the median of ${local.length} screens, ${slowCount} of them slow`,
      median(local.map(({ time }) => time)),
    ),
    ...slowest.map(({ name, time }) => withinScreen(`  ${name}`, time)),
    ...local.flatMap(({ name, fromServer }) =>
      fromServer === undefined
        ? []
        : whatServerTakes(`  ${name}, its parts from the server`, fromServer),
    ),
    withinScreen(
      '  client-detail, down to its last panel',
      median(tours.map(({ wholeWorkspace }) => wholeWorkspace)),
    ),
    stallFigure("the main loop's longest stall under them", openings),
    withinStall('  and while the first window fills', median(tours.map(({ atStart }) => atStart))),
  ];
}

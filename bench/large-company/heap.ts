import type { TabDescriptor } from '@shared/bridge/members/tabs';
import type { Figure } from '../measuring/figure';
import type { Workstation } from '../measuring/workstation';

/** The code of a screen stays compiled once it has run a few times, which is no leak. */
const WARM_UP_TABS = 10;

/** Has all the tabs open at once, each with its content, and closes them. */
export async function heapFigure(
  workstation: Workstation,
  tabs: readonly TabDescriptor[],
): Promise<Figure> {
  const open = async (some: readonly TabDescriptor[]) => {
    for (const tab of some) await workstation.openTab(tab);
  };
  await open(tabs.slice(0, WARM_UP_TABS));
  await workstation.closeTabs();
  const before = await workstation.heapMegabytes();
  await open(tabs);
  const whileOpen = await workstation.heapMegabytes();
  await workstation.closeTabs();
  const after = await workstation.heapMegabytes();
  return {
    name: `the page's heap after ${tabs.length} closed tabs`,
    ratio: after / before,
    limit: 1.1,
    note: `${after.toFixed(1)} MB, before ${before.toFixed(1)} MB, while open ${whileOpen.toFixed(0)} MB`,
  };
}

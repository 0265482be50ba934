import type { UsageScreen } from '@shared/usage/screens';
import { getWindowMode } from '@/lib/tabs/window-mode';
import { useUsageScreenReporter } from './use-usage-screen-reporter';

const mode = getWindowMode();
const detachedTab = mode.isDetached ? { type: mode.tabType, params: mode.tabParams } : undefined;

/** A component of its own, so that a change of screen doesn't render the window's root again. */
export function UsageScreenReporter({ bootScreen }: { bootScreen: UsageScreen | undefined }) {
  useUsageScreenReporter(bootScreen, detachedTab);
  return null;
}

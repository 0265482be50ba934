import { useActiveTabTracker } from './use-active-tab-tracker';
import { useWindowActivity } from './use-window-activity';

/** Mounted only while somebody is signed in: time on the sign-in page is nobody's work. */
export function DwellTimeTracker() {
  useActiveTabTracker();
  useWindowActivity();
  return null;
}

import { type ReactNode, useState } from 'react';
import { ViewActivity } from '@/lib/query/view-activity';

interface FirstVisitPanelProps {
  active: boolean;
  /** Not called before the first visit. */
  children: () => ReactNode;
}

/**
 * Mounts its content when it is first active and keeps it from then on: inactive content keeps its
 * drafts but stops querying. Hiding it is the caller's job.
 */
export function FirstVisitPanel({ active, children }: FirstVisitPanelProps) {
  const [wasVisited, setVisited] = useState(active);
  if (active && !wasVisited) setVisited(true);
  return wasVisited ? <ViewActivity active={active}>{children()}</ViewActivity> : null;
}

import type { ReactNode } from 'react';
import { UIcon } from './uicon';

/** A section that starts collapsed. */
export const Disclosure = ({ title, children }: { title: string; children: ReactNode }) => (
  <details className="group">
    <summary className="flex h-8 cursor-pointer list-none items-center gap-2 rounded-inner font-medium">
      <UIcon name="chevron-right" size={14} className="group-open:rotate-90" />
      {title}
    </summary>
    <div className="space-y-3 pb-3">{children}</div>
  </details>
);

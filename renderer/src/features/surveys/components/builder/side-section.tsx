/*
 * Frames its children as a titled block, with optional actions beside the heading; the title also
 * names the region for screen readers, even where the heading is truncated.
 */
import type { ReactNode } from 'react';

/** A group of the builder's right column. */
export const SideSection = ({
  title,
  actions,
  children,
}: {
  title: string;
  actions?: ReactNode;
  children: ReactNode;
}) => (
  <section
    aria-label={title}
    className="flex flex-col gap-3 border-hairline border-b py-4 last:border-0"
  >
    <header className="flex h-6 items-center gap-1">
      <h3 className="flex-1 truncate font-semibold">{title}</h3>
      {actions}
    </header>
    {children}
  </section>
);

import type { ReactNode } from 'react';
import { type IconName, UIcon } from '@/components/ui/uicon';

export const RailCard = ({
  icon,
  title,
  children,
}: {
  icon: IconName;
  title: string;
  children: ReactNode;
}) => (
  <section aria-label={title} className="pt-3 pb-4">
    <h3 className="mb-3 flex items-center gap-2 font-semibold">
      <UIcon name={icon} className="text-foreground-muted" />
      {title}
    </h3>
    {children}
  </section>
);

export const RailButton = (props: { onClick: () => void; children: ReactNode }) => (
  <button
    type="button"
    {...props}
    className="-mx-2 flex min-h-7 w-[calc(100%+16px)] items-center gap-2 rounded-control px-2 py-1 text-left hover:bg-surface-2"
  />
);

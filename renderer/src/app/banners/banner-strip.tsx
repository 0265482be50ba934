import { isText } from '@shared/core/guards';
import type { ReactNode } from 'react';
import { type IconName, UIcon } from '@/components/ui/uicon';

const TONES = { info: 'text-info-ink', warning: 'text-warning-ink' } as const;

interface BannerStripProps {
  icon: IconName;
  tone: keyof typeof TONES;
  children: ReactNode;
  action?: ReactNode;
  /** Further lines below the first. */
  details?: ReactNode;
}

/** A thin strip under the title bar, about something that waits outside the current screen. */
export const BannerStrip = ({ icon, tone, children, action, details }: BannerStripProps) => (
  <div role="status" className="shrink-0 border-hairline border-b pr-2 pl-7">
    <div className="flex h-[35px] items-center gap-3">
      <UIcon name={icon} className={`mr-8 ${TONES[tone]}`} />
      <p title={isText(children) ? children : undefined} className="min-w-0 flex-1 truncate">
        {children}
      </p>
      {action}
    </div>
    {details && <div className="max-h-36 overflow-y-auto pb-1 pl-15">{details}</div>}
  </div>
);

import type { ReactNode } from 'react';
import { PageHeader, type PageHeaderProps } from '@/components/ui/page-header';

/** The one column of a settings section, under its header. */
export const SettingsPage = ({
  children,
  ...header
}: PageHeaderProps & { children: ReactNode }) => (
  <div className="max-w-172 px-6 pb-8">
    <PageHeader {...header} />
    {children}
  </div>
);

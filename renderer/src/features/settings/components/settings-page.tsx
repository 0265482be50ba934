import { PageFrame, type PageFrameProps } from '@/components/layout/page-frame';

/** The one column of a settings section, under its header. Its groups bring their own spacing. */
export const SettingsPage = (props: Omit<PageFrameProps, 'className'>) => (
  <PageFrame {...props} className="block max-w-172 pt-0" />
);

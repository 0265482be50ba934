import { PageFrame, type PageFrameProps } from '@/components/layout/page-frame';
import type { SettingsSection } from '@/lib/tabs/settings-sections';
import { settingsIcon } from '../lib/settings-destinations';

interface SettingsPageProps extends Omit<PageFrameProps, 'className' | 'icon'> {
  section: SettingsSection;
}

/** The one column of a settings section, under its header. Its groups bring their own spacing. */
export const SettingsPage = ({ section, ...frame }: SettingsPageProps) => (
  <PageFrame {...frame} icon={settingsIcon(section)} className="block max-w-172 pt-0" />
);

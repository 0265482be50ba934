import { i18n } from '@/i18n';
import type { TabRequest } from '@/lib/tabs/tab';

export const clientAnalyticsTab = (clientId: string, name: string): TabRequest => ({
  id: `analytics-client-${clientId}`,
  type: 'analytics-client',
  // The workspace's tab has the bare name.
  title: `${i18n.t('nav.analytics')}: ${name}`,
  params: { clientId },
});

import type { ParseKeys } from 'i18next';
import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { screenTab } from '@/lib/tabs/tab-requests';
import type { TabType } from '@/lib/tabs/tab-types';
import { openTab, useActiveTab } from '@/stores/layout-store';
import type { IconName } from '../ui/uicon';
import { SidebarNavItem } from './sidebar-nav';

interface SidebarScreenLinkProps {
  type: TabType;
  icon: IconName;
  titleKey: ParseKeys;
  /** Beside the title. */
  children?: ReactNode;
}

/** A row of a sidebar that opens a screen, and is marked while that screen is the active tab. */
export function SidebarScreenLink({ type, icon, titleKey, children }: SidebarScreenLinkProps) {
  const { t } = useTranslation();
  return (
    <SidebarNavItem
      icon={icon}
      current={useActiveTab()?.type === type}
      onClick={() => openTab(screenTab(type, titleKey))}
      className="relative"
    >
      {t(titleKey)}
      {children}
    </SidebarNavItem>
  );
}

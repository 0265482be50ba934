import { BRAND_CONFIG } from '@shared/brand/brand-config';
import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { type IconName, UIcon } from '@/components/ui/uicon';
import { useThemeStore } from '@/stores/theme-store';
import { AccountButton } from './account-button';

/** The sections of the application, and at its end what concerns the user. */
export function ActivityBar({ onBrowse }: { onBrowse: () => void }) {
  const { t } = useTranslation();
  const { resolved, toggleTheme } = useThemeStore();
  const otherTheme = t(resolved === 'dark' ? 'shell.lightTheme' : 'shell.darkTheme');
  return (
    <nav
      aria-label={t('desktopNav.mainNavigation')}
      className="flex w-18 shrink-0 flex-col items-center border-hairline border-r pb-3"
    >
      <img src="./logo.svg" alt={BRAND_CONFIG.appName} className="my-3 size-6" />
      <Section icon="user-group-2" current>
        {t('nav.clients')}
      </Section>
      <div className="flex-1" />
      <Section icon="layout" onClick={onBrowse}>
        {t('desktopNav.browse')}
      </Section>
      <Section icon={resolved === 'dark' ? 'sun' : 'moon'} onClick={toggleTheme}>
        {otherTheme}
      </Section>
      <AccountButton />
    </nav>
  );
}

interface SectionProps {
  icon: IconName;
  current?: boolean;
  onClick?: () => void;
  children: ReactNode;
}

const Section = ({ icon, current = false, onClick, children }: SectionProps) => (
  <button
    type="button"
    aria-current={current ? 'page' : undefined}
    onClick={onClick}
    className="relative flex h-13 w-full flex-col items-center justify-center gap-0.5 text-2xs text-foreground-muted -outline-offset-2 hover:text-foreground aria-[current]:font-medium aria-[current]:text-foreground"
  >
    {current && <span className="absolute inset-y-0 left-0 w-0.5 bg-accent" />}
    <UIcon name={icon} size={18} />
    {children}
  </button>
);

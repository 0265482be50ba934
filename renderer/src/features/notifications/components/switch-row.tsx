/*
 * Two layers of settings row: a general one that pairs a label, a description and badges with a
 * switch, and one that fills it from an entry of the staff catalog. The catalog row looks up the
 * texts and decides on the badges, then passes the switch's state through.
 */
import type { StaffNotificationType } from '@shared/bridge/members/notifications';
import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { SettingsRow } from '@/components/settings-group';
import { Badge } from '@/components/ui/badge';
import { Switch } from '@/components/ui/switch';
import { isSwitchable } from '../lib/staff-prefs';

interface SwitchRowProps {
  label: string;
  description?: string;
  badges?: ReactNode;
  checked: boolean;
  disabled?: boolean;
  onChange: (on: boolean) => void;
}

/**
 * What is left in state is checked and disabled, which go straight to the switch. A prop added to
 * SwitchRowProps ends up there too, unless it is taken out here.
 */
export const SwitchRow = ({ label, description, badges, onChange, ...state }: SwitchRowProps) => (
  <SettingsRow
    label={
      <span className="flex items-center gap-2">
        {label}
        {badges}
      </span>
    }
    description={description}
  >
    <Switch {...state} aria-label={label} onCheckedChange={onChange} />
  </SettingsRow>
);

interface CatalogRowProps extends Pick<SwitchRowProps, 'checked' | 'disabled' | 'onChange'> {
  entry: StaffNotificationType;
  /** Why it differs from the system default. */
  remark: string | false;
}

/** The server may list types that this build has no words for. */
export function CatalogRow({ entry, remark, disabled = false, ...state }: CatalogRowProps) {
  const { t } = useTranslation();
  // An entry that can't be switched is dimmed, badged as planned and disabled, whatever the caller
  // passes for disabled.
  const isPlanned = !isSwitchable(entry);
  return (
    <div className={isPlanned ? 'opacity-60' : undefined}>
      <SwitchRow
        {...state}
        disabled={disabled || isPlanned}
        label={t(entry.text_key, { defaultValue: entry.key })}
        description={t(`${entry.text_key}Desc`, { defaultValue: '' })}
        badges={
          <>
            {remark && <Badge variant="info">{remark}</Badge>}
            {isPlanned && <Badge variant="muted">{t('settings.notifications.plannedBadge')}</Badge>}
          </>
        }
      />
    </div>
  );
}

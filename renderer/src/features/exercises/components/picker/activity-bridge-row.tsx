/*
 * Renders a button that offers an activity in place of an exercise and hands its key, not its
 * label, to onSelect.
 */
import { useTranslation } from 'react-i18next';
import { UIcon } from '@/components/ui';

interface ActivityBridgeRowProps {
  activityKey: string;
  label: string;
  onSelect: (activityKey: string) => void;
}

export function ActivityBridgeRow({ activityKey, label, onSelect }: ActivityBridgeRowProps) {
  const { t } = useTranslation();
  // The explicit space between the two inner spans keeps label and hint from running together in
  // the button's text content.
  return (
    <button
      type="button"
      onClick={() => onSelect(activityKey)}
      className="flex h-13 shrink-0 items-center gap-3 rounded-control border border-hairline px-3 text-left hover:bg-surface-3"
    >
      <UIcon name="run" size={18} />
      <span className="flex-1">
        <span className="block font-medium">{label}</span>{' '}
        <span className="block text-2xs text-foreground-muted">
          {t('workouts.picker.addAsActivity')}
        </span>
      </span>
      <UIcon name="plus" />
    </button>
  );
}

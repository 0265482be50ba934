/*
 * Renders the text beside a photo: its day and pose, the weight and body fat recorded with it, and
 * the caption. The day is taken in the client's time zone from the context, and the weight is
 * converted from kilograms to the viewer's unit system.
 */
import type { ClientPhoto } from '@shared/bridge/members/client-media';
import { use } from 'react';
import { useTranslation } from 'react-i18next';
import { ClientZoneContext } from '@/hooks/use-client-day';
import { useUnitSystem } from '@/hooks/use-unit-system';
import { formatDate, formatNumber, kgToDisplayWeight, weightUnitLabel } from '@/lib/format';
import { poseOf } from '../../lib/photos';

export function PhotoDetails({ photo }: { photo: ClientPhoto }) {
  const { t } = useTranslation();
  const system = useUnitSystem();
  const timeZone = use(ClientZoneContext);
  const { weight_kg_snapshot: kg, body_fat_pct_snapshot: fat, caption } = photo;
  // Testing against null lets a real 0 through. A missing value becomes false and is filtered out
  // before the join, so a lone weight has no separator after it.
  const values = [
    kg !== null && `${formatNumber(kgToDisplayWeight(kg, system), 1)} ${weightUnitLabel(system)}`,
    fat !== null && t('clients.media.bodyFat', { value: formatNumber(fat, 1) }),
  ];
  return (
    <div className="min-w-0 text-2xs text-foreground-muted">
      <p className="font-medium text-foreground">
        {formatDate(photo.captured_at, undefined, timeZone)} ·{' '}
        {t(`clients.media.poses.${poseOf(photo)}`)}
      </p>
      <p>{values.filter(Boolean).join(' · ')}</p>
      {caption && <p className="wrap-anywhere whitespace-break-spaces">{caption}</p>}
    </div>
  );
}

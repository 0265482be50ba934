import { machineDayKey } from '@/lib/format';

/** Local days, both included. An open end is left out; a range without any end is all time. */
export interface DateRange {
  from?: string;
  to?: string;
}

const lastDays = (days: number) => (): DateRange => {
  const now = new Date();
  const first = new Date(now.getFullYear(), now.getMonth(), now.getDate() - days + 1);
  return { from: machineDayKey(first), to: machineDayKey(now) };
};

function yearToDate(): DateRange {
  const today = machineDayKey(new Date());
  return { from: `${today.slice(0, 4)}-01-01`, to: today };
}

/** Rebuilt each time: the application stays open over midnight. */
export const PRESETS = [
  { key: '7d', label: 'common.dateRange.last7Days', build: lastDays(7) },
  { key: '30d', label: 'common.dateRange.last30Days', build: lastDays(30) },
  { key: '90d', label: 'common.dateRange.last90Days', build: lastDays(90) },
  { key: 'ytd', label: 'common.dateRange.yearToDate', build: yearToDate },
  { key: 'all', label: 'common.dateRange.allTime', build: (): DateRange => ({}) },
] as const;

export type PresetKey = (typeof PRESETS)[number]['key'];

export function activePreset(value: DateRange): PresetKey | undefined {
  const isSame = (range: DateRange) => range.from === value.from && range.to === value.to;
  return PRESETS.find(({ build }) => isSame(build()))?.key;
}

import { useState } from 'react';
import type { UnitSystem } from '@/lib/format';
import { useAuthStore } from '@/stores/auth-store';
import { useLookupStore } from '@/stores/lookup-store';

/** How the signed-in user reads weights and lengths; they are always stored in metric units. */
export function useUnitSystem(): UnitSystem {
  const userId = useAuthStore((state) => state.userId);
  const unit = useLookupStore((state) => userId && state.profiles.get(userId)?.unit_system);
  return unit === 'imperial' ? 'imperial' : 'metric';
}

/** For a form: the typed numbers keep their meaning when the setting changes meanwhile. */
export const useTypedUnits = (): UnitSystem => useState(useUnitSystem())[0];

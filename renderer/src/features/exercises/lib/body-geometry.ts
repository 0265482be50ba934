import { MUSCLE_MAP_REGIONS, type MuscleMapLayer } from '@shared/training/muscle-regions';
import outlines from './body-outlines.json';

export type MuscleMapFigure = 'male' | 'female';

export const MUSCLE_MAP_VIEWS = ['front', 'back'] as const;
export type MuscleMapView = (typeof MUSCLE_MAP_VIEWS)[number];

export interface Outline {
  readonly d: string;
  /** It is the half left of the centre line, and is drawn again reflected. */
  readonly mirror: boolean;
}

interface Drawing {
  /** Head, hands and the other shapes without a muscle id, by name. */
  readonly frame: Readonly<Record<string, Outline>>;
  readonly regions: Readonly<Partial<Record<string, Outline>>>;
}

export const BODY_DRAWINGS: Record<MuscleMapFigure, Record<MuscleMapView, Drawing>> = outlines;

export const MUSCLE_MAP_VIEW_BOX = { width: 220, height: 440 } as const;
export const MUSCLE_MAP_MIRROR_AXIS = MUSCLE_MAP_VIEW_BOX.width / 2;
export const MIRROR_TRANSFORM = `matrix(-1 0 0 1 ${2 * MUSCLE_MAP_MIRROR_AXIS} 0)`;

/** Biggest first. Both figures have the same regions in a view. */
export const regionsToPaint = (view: MuscleMapView, layer: MuscleMapLayer) =>
  MUSCLE_MAP_REGIONS.filter(
    (region) => region.layer === layer && region.key in BODY_DRAWINGS.male[view].regions,
  );

export const muscleMapFigureForGender = (gender: string | null | undefined): MuscleMapFigure =>
  gender?.trim().toLowerCase() === 'female' ? 'female' : 'male';

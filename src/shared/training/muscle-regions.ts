/*
 * Holds the table of regions that make up the muscle map, together with the lookups derived from
 * it. Each entry passes through a builder bound to one layer, which reads the region's group off
 * its first muscle id, so the group is never written out by hand. The paint order, the vocabulary
 * and the lookup by key are all computed from that one array when the module loads, so an edit to
 * the table reaches all three. The functions that name muscles search the same table, which means
 * that regrouping muscles changes labels as well as the map.
 */
import type { MuscleGroupKey } from './muscle-taxonomy';

/**
 * The layer does not decide the paint order: deep and superficial regions share one list, where
 * the deep `transversus_abdominis` comes after `biceps` and before `abs_upper`.
 */
export type MuscleMapLayer = 'superficial' | 'deep';

/** A part of the body map. Its outlines belong to the pages, which find them by `key`. */
export interface MuscleMapRegion {
  /**
   * Must be unique in the table. In the lookup a second region with the same key would replace the
   * first, while the paint order would list the key twice. It is no muscle id: `abs_upper` stands
   * for `core.rectus_abdominis.upper_fibers`.
   */
  readonly key: string;
  readonly group: MuscleGroupKey;
  readonly layer: MuscleMapLayer;
  /**
   * `muscleIdLabel` picks `en` or `de` with the result of `languageOf`, so these property names
   * double as language codes.
   */
  readonly en: string;
  readonly de: string;
  /**
   * Full muscle ids. Their number shapes the German name: a region with one muscle lends it its
   * plain name, while one with several adds the part, as in "Bizeps (langer Kopf)" for
   * `arms.biceps_brachii.long_head`. A second id in a region therefore renames the first.
   */
  readonly muscles: readonly string[];
}

/**
 * Checks only the prefix: `arm.brachialis` does not compile, but a misspelt name after a valid
 * group and its dot does.
 */
type MuscleId = `${MuscleGroupKey}.${string}`;

/**
 * Takes the layer first and returns the builder for single regions. The tuple type demands at
 * least one muscle, without which there would be no id to read the group from.
 */
const regionIn =
  (layer: MuscleMapLayer) =>
  (key: string, en: string, de: string, muscles: [MuscleId, ...MuscleId[]]): MuscleMapRegion => {
    // `back.trapezius.upper_fibers` gives `back`. Only the first id is read, so the muscles of one
    // region have to share a group; the types do not enforce that. The cast is needed because
    // `split` returns plain strings.
    const [group] = muscles[0].split('.') as [MuscleGroupKey];
    return { key, group, layer, en, de, muscles };
  };

/**
 * Both builders have to stand above the table, which calls them while the module loads.
 */
const superficial = regionIn('superficial');
const deep = regionIn('deep');

/** The biggest first, so that smaller regions are painted on top. */
export const MUSCLE_MAP_REGIONS: readonly MuscleMapRegion[] = [
  superficial('gastrocnemius', 'Calves', 'Wade', [
    'legs.gastrocnemius.medial_head',
    'legs.gastrocnemius.lateral_head',
  ]),
  superficial('gluteus_maximus', 'Glutes', 'Großer Gesäßmuskel', [
    'legs.gluteus_maximus.upper_fibers',
    'legs.gluteus_maximus.lower_fibers',
  ]),
  superficial('obliques', 'Obliques', 'Schräge Bauchmuskeln', [
    'core.obliques.external',
    'core.obliques.internal',
  ]),
  superficial('chest', 'Chest', 'Brust', [
    'chest.pectoralis_major.sternal_head',
    'chest.pectoralis_major.abdominal_head',
  ]),
  superficial('vastus_lateralis', 'Outer thigh', 'Äußerer Oberschenkelmuskel', [
    'legs.quadriceps.vastus_lateralis',
  ]),
  superficial('rectus_femoris', 'Front thigh', 'Gerader Oberschenkelmuskel', [
    'legs.quadriceps.rectus_femoris',
  ]),
  superficial('latissimus', 'Lats', 'Breiter Rückenmuskel', [
    'back.latissimus_dorsi.upper_fibers',
    'back.latissimus_dorsi.lower_fibers',
  ]),
  superficial('brachioradialis', 'Brachioradialis', 'Oberarmspeichenmuskel', [
    'arms.brachioradialis',
  ]),
  superficial('trapezius_upper', 'Upper trapezius', 'Oberer Trapez', [
    'back.trapezius.upper_fibers',
  ]),
  superficial('biceps_femoris', 'Outer hamstrings', 'Äußerer Beinbeuger', [
    'legs.hamstrings.biceps_femoris',
  ]),
  superficial('semitendinosus', 'Inner hamstrings', 'Innerer Beinbeuger', [
    'legs.hamstrings.semitendinosus',
    'legs.hamstrings.semimembranosus',
  ]),
  superficial('adductors', 'Adductors', 'Adduktoren', [
    'legs.adductors.longus',
    'legs.adductors.magnus',
    'legs.adductors.gracilis',
  ]),
  superficial('tibialis_anterior', 'Shin', 'Schienbeinmuskel', ['legs.tibialis_anterior']),
  superficial('forearm_flexors', 'Forearm flexors', 'Unterarmbeuger', ['arms.forearm_flexors']),
  superficial('erector_spinae', 'Lower back', 'Rückenstrecker', [
    'back.erector_spinae.iliocostalis',
    'back.erector_spinae.longissimus',
    'back.erector_spinae.spinalis',
  ]),
  superficial('biceps', 'Biceps', 'Bizeps', [
    'arms.biceps_brachii.long_head',
    'arms.biceps_brachii.short_head',
  ]),
  deep('transversus_abdominis', 'Deep abs', 'Querer Bauchmuskel', ['core.transversus_abdominis']),
  superficial('abs_upper', 'Upper abs', 'Oberer Bauch', ['core.rectus_abdominis.upper_fibers']),
  superficial('trapezius_middle', 'Middle trapezius', 'Mittlerer Trapez', [
    'back.trapezius.middle_fibers',
  ]),
  superficial('trapezius_lower', 'Lower trapezius', 'Unterer Trapez', [
    'back.trapezius.lower_fibers',
  ]),
  superficial('forearm_extensors', 'Forearm extensors', 'Unterarmstrecker', [
    'arms.forearm_extensors',
  ]),
  deep('vastus_intermedius', 'Deep quadriceps', 'Mittlerer Oberschenkelmuskel', [
    'legs.quadriceps.vastus_intermedius',
  ]),
  superficial('deltoid_lateral', 'Side delts', 'Seitliche Schulter', [
    'shoulders.deltoid.lateral_head',
  ]),
  superficial('soleus', 'Soleus', 'Schollenmuskel', ['legs.soleus']),
  superficial('vastus_medialis', 'Inner quadriceps', 'Innerer Oberschenkelmuskel', [
    'legs.quadriceps.vastus_medialis',
  ]),
  superficial('triceps_long', 'Inner triceps', 'Innerer Trizeps', [
    'arms.triceps_brachii.long_head',
    'arms.triceps_brachii.medial_head',
  ]),
  superficial('deltoid_anterior', 'Front delts', 'Vordere Schulter', [
    'shoulders.deltoid.anterior_head',
  ]),
  superficial('deltoid_posterior', 'Rear delts', 'Hintere Schulter', [
    'shoulders.deltoid.posterior_head',
  ]),
  superficial('chest_upper', 'Upper chest', 'Obere Brust', [
    'chest.pectoralis_major.clavicular_head',
  ]),
  superficial('abs_lower', 'Lower abs', 'Unterer Bauch', ['core.rectus_abdominis.lower_fibers']),
  deep('rhomboids', 'Rhomboids', 'Rautenmuskeln', ['back.rhomboids']),
  superficial('peroneals', 'Peroneals', 'Wadenbeinmuskeln', ['legs.peroneals']),
  superficial('triceps_lateral', 'Outer triceps', 'Äußerer Trizeps', [
    'arms.triceps_brachii.lateral_head',
  ]),
  deep('iliopsoas', 'Hip flexors', 'Hüftbeuger', ['legs.iliopsoas']),
  deep('multifidus', 'Multifidus', 'Tiefe Rückenmuskeln', ['back.multifidus']),
  superficial('gluteus_medius', 'Gluteus medius', 'Mittlerer Gesäßmuskel', ['legs.gluteus_medius']),
  superficial('infraspinatus', 'External rotators', 'Außenrotatoren', [
    'shoulders.infraspinatus',
    'shoulders.teres_minor',
  ]),
  deep('pectoralis_minor', 'Pectoralis minor', 'Kleiner Brustmuskel', ['chest.pectoralis_minor']),
  deep('quadratus_lumborum', 'Quadratus lumborum', 'Quadratischer Lendenmuskel', [
    'core.quadratus_lumborum',
  ]),
  deep('gluteus_minimus', 'Gluteus minimus', 'Kleiner Gesäßmuskel', ['legs.gluteus_minimus']),
  superficial('brachialis', 'Brachialis', 'Armbeuger', ['arms.brachialis']),
  superficial('teres_major', 'Teres major', 'Großer Rundmuskel', ['back.teres_major']),
  deep('piriformis', 'Piriformis', 'Birnenförmiger Muskel', ['legs.piriformis']),
  superficial('tensor_fasciae_latae', 'Outer hip', 'Schenkelbindenspanner', [
    'legs.tensor_fasciae_latae',
  ]),
  deep('subscapularis', 'Subscapularis', 'Unterschulterblattmuskel', ['shoulders.subscapularis']),
  deep('levator_scapulae', 'Levator scapulae', 'Schulterblattheber', ['back.levator_scapulae']),
  deep('supraspinatus', 'Supraspinatus', 'Obergrätenmuskel', ['shoulders.supraspinatus']),
];

/**
 * Keys in table order, so moving an entry in the table changes what covers what: a later region is
 * painted over an earlier one.
 */
export const MUSCLE_MAP_PAINT_ORDER = MUSCLE_MAP_REGIONS.map((region) => region.key);

/** Every muscle id on the map; each belongs to exactly one region. */
export const MUSCLE_MAP_VOCABULARY = MUSCLE_MAP_REGIONS.flatMap((region) => region.muscles);

/**
 * A map rather than a plain object, so that a key such as `constructor` finds nothing instead of
 * an inherited member.
 */
const REGIONS_BY_KEY = new Map(MUSCLE_MAP_REGIONS.map((region) => [region.key, region]));

/**
 * Gives undefined for a key that is not in the table, which callers have to handle.
 */
export const muscleMapRegion = (key: string): MuscleMapRegion | undefined =>
  REGIONS_BY_KEY.get(key);

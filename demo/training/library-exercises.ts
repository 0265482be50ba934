import type { EquipmentClass } from '@shared/exercises/equipment-classes';
import type { MovementPattern } from '@shared/exercises/movement-patterns';

/** Muscles are ends of ids with their percentage; a whole muscle covers each of its heads. */
type Entry = readonly [
  en: string,
  de: string,
  MovementPattern,
  EquipmentClass,
  muscles: string,
  description: string,
  german: string,
];

/** The part of the shared catalogue that no demo plan uses. */
// biome-ignore format: one exercise a line
export const LIBRARY_EXERCISES: readonly Entry[] = [
  ['Front squat', 'Frontkniebeuge', 'squat', 'FREE_WEIGHTS', 'quadriceps 90, gluteus_maximus 55, erector_spinae 35', 'Bar on the front of the shoulders, elbows high, torso upright.', 'Stange vorn auf den Schultern, Ellbogen hoch, Oberkörper aufrecht.'],
  ['Goblet squat', 'Goblet Squat', 'squat', 'FREE_WEIGHTS', 'quadriceps 80, gluteus_maximus 55, adductors 30', 'One weight at the chest. The easiest way to learn depth.', 'Ein Gewicht vor der Brust. So lernt man Tiefe am leichtesten.'],
  ['Hack squat', 'Hackenschmidt', 'squat', 'PLATE_LOADED', 'quadriceps 90, gluteus_maximus 40', 'Back against the sled, knees travel far forward.', 'Rücken am Schlitten, die Knie wandern weit nach vorn.'],
  ['Wall sit', 'Wandsitz', 'squat', 'BODYWEIGHT', 'quadriceps 70', 'Hold with the thighs level and the back flat on the wall.', 'Mit waagerechten Oberschenkeln an der Wand halten.'],
  ['Leg extension', 'Beinstrecker', 'isolation', 'SELECTORIZED', 'rectus_femoris 90, vastus_medialis 80, vastus_lateralis 80', 'Straighten the knees fully and pause at the top.', 'Die Knie ganz strecken und oben kurz halten.'],
  ['Bulgarian split squat', 'Bulgarischer Split Squat', 'lunge', 'BENCH_RACK', 'quadriceps 80, gluteus_maximus 70, gluteus_medius 30', 'Rear foot on a bench, weight on the front leg.', 'Hinterer Fuß auf der Bank, Gewicht auf dem vorderen Bein.'],
  ['Reverse lunge', 'Ausfallschritt rückwärts', 'lunge', 'FREE_WEIGHTS', 'gluteus_maximus 75, quadriceps 65', 'Step back and lower the knee to just above the floor.', 'Zurücktreten und das Knie bis knapp über den Boden senken.'],
  ['Step-up', 'Aufsteiger', 'lunge', 'BENCH_RACK', 'quadriceps 70, gluteus_maximus 65', 'Drive through the upper leg without pushing off the floor.', 'Über das obere Bein hochdrücken, ohne unten abzustoßen.'],
  ['Good morning', 'Good Morning', 'hinge', 'FREE_WEIGHTS', 'hamstrings 80, erector_spinae 55, multifidus 15', 'Hinge until the torso is almost level with the floor.', 'Vorbeugen, bis der Oberkörper fast waagerecht ist.'],
  ['Kettlebell swing', 'Kettlebell Swing', 'hinge', 'FREE_WEIGHTS', 'gluteus_maximus 80, hamstrings 65, erector_spinae 35', 'Swing to chest height and let the hips do the work.', 'Bis Brusthöhe schwingen, die Kraft kommt aus der Hüfte.'],
  ['Back extension', 'Rückenstrecken', 'hinge', 'BENCH_RACK', 'erector_spinae 80, gluteus_maximus 45, quadratus_lumborum 15', 'Rise until the body forms one line.', 'Aufrichten, bis der Körper eine Linie bildet.'],
  ['Nordic curl', 'Nordic Curl', 'isolation', 'BODYWEIGHT', 'hamstrings 95', 'Lower from the knees as slowly as you can.', 'Aus dem Kniestand so langsam wie möglich absenken.'],
  ['Hip abduction', 'Abduktion an der Maschine', 'isolation', 'SELECTORIZED', 'gluteus_medius 85, gluteus_minimus 60, tensor_fasciae_latae 40', 'Press the knees apart with the pelvis still.', 'Die Knie bei ruhigem Becken auseinanderdrücken.'],
  ['Copenhagen plank', 'Kopenhagen-Stütz', 'core', 'BENCH_RACK', 'adductors 85, obliques 45', 'A side plank with the upper leg on a bench.', 'Seitstütz mit dem oberen Bein auf der Bank.'],
  ['Seated calf raise', 'Wadenheben sitzend', 'isolation', 'PLATE_LOADED', 'soleus 90, peroneals 20', 'Bent knees move the work to the deep calf.', 'Gebeugte Knie verlagern die Arbeit in die tiefe Wade.'],
  ['Tibialis raise', 'Zehenheben', 'isolation', 'BODYWEIGHT', 'tibialis_anterior 85', 'Lean against a wall and lift the toes.', 'An die Wand lehnen und die Fußspitzen anheben.'],
  ['Box jump', 'Kastensprung', 'jump', 'FUNCTIONAL', 'quadriceps 70, gluteus_maximus 65, gastrocnemius 45', 'Jump up, land quietly, step down.', 'Hochspringen, leise landen, heruntersteigen.'],
  ['Sled push', 'Schlittenschieben', 'locomotion', 'PLATE_LOADED', 'quadriceps 75, gluteus_maximus 60, gastrocnemius 45', 'Long arms, flat back, short hard steps.', 'Lange Arme, flacher Rücken, kurze kräftige Schritte.'],
  ['Incline dumbbell press', 'Schrägbank mit Kurzhanteln', 'horizontal_push', 'FREE_WEIGHTS', 'clavicular_head 85, deltoid.anterior_head 50, triceps_brachii 40', 'Bench at thirty degrees, forearms vertical.', 'Bank auf dreißig Grad, Unterarme senkrecht.'],
  ['Chest press', 'Brustpresse', 'horizontal_push', 'SELECTORIZED', 'pectoralis_major 85, triceps_brachii 40', 'Handles at the height of the breastbone.', 'Griffe auf Höhe des Brustbeins.'],
  ['Dip', 'Dip', 'vertical_push', 'BODYWEIGHT', 'triceps_brachii 80, abdominal_head 65, pectoralis_minor 20', 'Lower until the upper arms are level.', 'Absenken, bis die Oberarme waagerecht sind.'],
  ['Landmine press', 'Landmine Press', 'vertical_push', 'FREE_WEIGHTS', 'deltoid.anterior_head 80, clavicular_head 45', 'A slanted press that is kind to the shoulder.', 'Schräges Drücken, das die Schulter schont.'],
  ['Lateral raise', 'Seitheben', 'isolation', 'FREE_WEIGHTS', 'deltoid.lateral_head 90, supraspinatus 30', 'Lead with the elbows, up to shoulder height.', 'Mit den Ellbogen führen, bis auf Schulterhöhe.'],
  ['Band pull-apart', 'Band auseinanderziehen', 'horizontal_pull', 'FUNCTIONAL', 'deltoid.posterior_head 70, rhomboids 55, middle_fibers 45', 'Long arms, shoulder blades together.', 'Lange Arme, Schulterblätter zusammen.'],
  ['External rotation', 'Außenrotation', 'rotation', 'CABLE', 'infraspinatus 80, teres_minor 65', 'The elbow stays at the side.', 'Der Ellbogen bleibt am Körper.'],
  ['Seated cable row', 'Kabelrudern sitzend', 'horizontal_pull', 'CABLE', 'latissimus_dorsi 75, rhomboids 60, biceps_brachii 40', 'Pull to the navel without leaning back.', 'Zum Bauchnabel ziehen, ohne sich zurückzulehnen.'],
  ['Chin-up', 'Klimmzug im Untergriff', 'vertical_pull', 'BODYWEIGHT', 'latissimus_dorsi 80, biceps_brachii 65, teres_major 40', 'Palms towards you, chest to the bar.', 'Handflächen zum Körper, Brust zur Stange.'],
  ['Shrug', 'Schulterheben', 'isolation', 'FREE_WEIGHTS', 'trapezius.upper_fibers 90, levator_scapulae 40', 'Straight up, without rolling the shoulders.', 'Gerade nach oben, ohne die Schultern zu kreisen.'],
  ['Hammer curl', 'Hammercurl', 'isolation', 'FREE_WEIGHTS', 'brachialis 80, brachioradialis 70, biceps_brachii 45', 'Thumbs up throughout.', 'Die Daumen zeigen immer nach oben.'],
  ['Overhead triceps extension', 'Trizepsstrecken über Kopf', 'isolation', 'CABLE', 'triceps_brachii 90', 'A deep stretch behind the head.', 'Tiefe Dehnung hinter dem Kopf.'],
  ['Farmer’s carry', 'Koffertragen', 'carry', 'FREE_WEIGHTS', 'forearm_flexors 80, trapezius.upper_fibers 55, forearm_extensors 25', 'Walk tall with a heavy weight in each hand.', 'Aufrecht gehen, in jeder Hand ein schweres Gewicht.'],
  ['Pallof press', 'Pallof Press', 'rotation', 'CABLE', 'obliques 75, transversus_abdominis 50', 'Press away and resist the turn.', 'Wegdrücken und der Drehung widerstehen.'],
  ['Hanging leg raise', 'Beinheben im Hang', 'core', 'BODYWEIGHT', 'rectus_abdominis 80, iliopsoas 60', 'Curl the pelvis up without swinging.', 'Das Becken ohne Schwung einrollen.'],
  ['Dead bug', 'Käfer', 'core', 'BODYWEIGHT', 'transversus_abdominis 70, rectus_abdominis 50', 'The lower back stays on the floor.', 'Der untere Rücken bleibt am Boden.'],
];

import { auth } from './auth';
import { boot } from './boot';
import { clients } from './clients';
import { common } from './common';
import { contracts } from './contracts';
import { crashDialog } from './crash-dialog';
import { enums } from './enums';
import { error } from './error';
import { errors } from './errors';
import { habits } from './habits';
import { rrule } from './rrule';
import { settings } from './settings';
import { desktopNav, nav, shell } from './shell';
import { surveys } from './surveys';
import { sync } from './sync';
import { workouts } from './workouts';

/** Every text of the pages, one file for each group of keys. */
export const words = {
  auth,
  boot,
  clients,
  common,
  contracts,
  crashDialog,
  desktopNav,
  enums,
  error,
  errors,
  habits,
  nav,
  rrule,
  settings,
  shell,
  surveys,
  sync,
  workouts,
};

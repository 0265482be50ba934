import { boot } from './boot';
import { common } from './common';
import { error } from './error';
import { errors } from './errors';
import { settings } from './settings';
import { sync } from './sync';

/** Every text of the pages, one file for each group of keys. */
export const words = { boot, common, error, errors, settings, sync };

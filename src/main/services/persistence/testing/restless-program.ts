/*
 * Runs the endless workload in the folder given as first argument, after telling a parent process,
 * if there is one, that it has started.
 */
import { workRestlessly } from './restless-session';

const [, , folder] = process.argv;
if (!folder) throw new Error('Name the folder to work in');
process.send?.('started');
await workRestlessly(folder);

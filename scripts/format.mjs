// `npm run format`: mends what `npm run check` says about the format, and some of the lint.
import { installPackages, runPackage } from './setup.mjs';

installPackages();
runPackage('@biomejs/biome/bin/biome', 'check', '--write', '.');

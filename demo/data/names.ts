/*
 * Draws random names for the people of the demo and turns them into the forms used elsewhere. The
 * caller brings the dice and a set of names in use; freshName() draws until it finds a new one and
 * enters it in that set, so one set has to be shared by everybody who must differ. The full name
 * is what counts as the same, whatever the gender.
 */
import { type Dice, pick } from './seed';

/**
 * At least one entry, so that a draw can't meet an empty list.
 */
type Names = readonly [string, ...string[]];

interface NameGroup {
  readonly women: Names;
  readonly men: Names;
  readonly families: Names;
}

const GERMAN: NameGroup = {
  women: [
    'Anna',
    'Lena',
    'Katharina',
    'Miriam',
    'Johanna',
    'Franziska',
    'Clara',
    'Ines',
    'Svenja',
    'Theresa',
    'Carolin',
    'Antje',
    'Nele',
    'Birgit',
    'Jule',
    'Frieda',
    'Sabine',
    'Marlene',
  ],
  men: [
    'Jonas',
    'Matthias',
    'Tobias',
    'Moritz',
    'Henrik',
    'Lukas',
    'Sebastian',
    'Till',
    'Andreas',
    'Benedikt',
    'Ole',
    'Florian',
    'Uwe',
    'Jannik',
    'Konstantin',
    'Dirk',
    'Emil',
  ],
  families: [
    'Berger',
    'Hoffmann',
    'Krämer',
    'Lindner',
    'Vogt',
    'Schäfer',
    'Brandt',
    'Weiß',
    'Ahrens',
    'Pfeiffer',
    'Reinhardt',
    'Kühn',
    'Sommer',
    'Jäger',
    'Döring',
    'Fuchs',
    'Hagemann',
    'Thiele',
    'Seidel',
    'Busch',
    'von der Heide',
    'Möller',
    'Arnold',
    'Kessler',
  ],
};

const INTERNATIONAL: NameGroup = {
  women: [
    'Sofia',
    'Nadia',
    'Yuki',
    'Ewa',
    'Priya',
    'Chiara',
    'Amara',
    'Inês',
    'Zeynep',
    'Siobhán',
    'Mei',
    'Olga',
    'Fatima',
    'Camille',
  ],
  men: [
    'Emre',
    'Mateo',
    'Karim',
    'Nikolaj',
    'Wojciech',
    'Arjun',
    'Luca',
    'Kwame',
    'Tiago',
    'Bashir',
    'Eoin',
    'Haruto',
    'Dmytro',
    'Youssef',
    'Étienne',
  ],
  families: [
    'Yılmaz',
    'Rossi',
    'Haddad',
    'Tanaka',
    'Nowak',
    'Sharma',
    'Moreau',
    'Okafor',
    'Ferreira',
    'Nguyen',
    'O’Connor',
    'Petrov',
    'Svensson',
    'García',
    'Novák',
    'Demir',
    'Jensen',
    'Li',
    'Van den Berg',
    'Ionescu',
  ],
};

export interface PersonName {
  readonly first: string;
  readonly last: string;
  /**
   * Also decides which list the first name came from, so the two agree.
   */
  readonly gender: 'female' | 'male';
}

/** A name that nobody has yet, as long as there are any. */
export function freshName(dice: Dice, taken: Set<string>): PersonName {
  let name = personName(dice);
  // Gives up after 20 further draws and then accepts a name that is taken, so that a small stock
  // can't cause an endless loop.
  for (let tries = 0; tries < 20 && taken.has(fullName(name)); tries += 1) name = personName(dice);
  taken.add(fullName(name));
  return name;
}

export const fullName = ({ first, last }: Pick<PersonName, 'first' | 'last'>) => `${first} ${last}`;

/** Two of three people in this company have German names. */
function personName(dice: Dice): PersonName {
  // The throws for group and gender come before the names: 0.5 and then 0.6 lead to a German man.
  // First name and surname share the group.
  const group = dice() < 0.66 ? GERMAN : INTERNATIONAL;
  const gender = dice() < 0.55 ? 'female' : 'male';
  const first = pick(dice, gender === 'female' ? group.women : group.men);
  return { first, last: pick(dice, group.families), gender };
}

/**
 * Applied after lowercasing and before accents are split off. Otherwise Krämer would become kramer
 * instead of kraemer, and ß and ı, which don't decompose, would vanish. Other accents, spaces and
 * apostrophes are dropped: Étienne O’Connor gives etienne.oconnor.
 */
const SPECIAL: Readonly<Record<string, string>> = {
  ä: 'ae',
  ö: 'oe',
  ü: 'ue',
  ß: 'ss',
  ı: 'i',
};

/** The name as it appears in an e-mail address. */
export const mailName = ({ first, last }: PersonName): string =>
  `${first}.${last}`
    .toLowerCase()
    .replace(/[äöüßı]/g, (letter) => SPECIAL[letter] ?? letter)
    .normalize('NFD')
    .replace(/[^a-z.]/g, '');

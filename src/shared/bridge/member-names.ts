/*
 * Indexes the members of both tables by dotted name, once as types and once as a map built on
 * load. `Flatten` and `flatten` must build names alike, or a name that compiles would make
 * `memberNamed` throw.
 */
import { bridgeMembers } from './bridge-members';
import { type BridgeMember, isMember, type MemberKind, type MemberTable } from './member';
import { unexposedMembers } from './members/unexposed';

const allMembers = { ...bridgeMembers, ...unexposedMembers };

/**
 * Gives a union of name and member pairs. The prefix grows on the way down: `ai.`, then
 * `ai.chat.`, then the full name `ai.chat.send`.
 */
type Flatten<Table, Prefix extends string = ''> = {
  [Key in keyof Table & string]: Table[Key] extends BridgeMember
    ? { name: `${Prefix}${Key}`; member: Table[Key] }
    : Flatten<Table[Key], `${Prefix}${Key}.`>;
}[keyof Table & string];

/** Every member by its name. A nested one has a dotted name, such as `ai.chat.send`. */
export type Members = { [Item in Flatten<typeof allMembers> as Item['name']]: Item['member'] };

export type MemberName<Kind extends MemberKind = MemberKind> = {
  [Name in keyof Members]: Members[Name]['kind'] extends Kind ? Name : never;
}[keyof Members];

const flatten = (table: MemberTable, prefix = ''): [string, BridgeMember][] =>
  Object.entries(table).flatMap(([key, entry]): [string, BridgeMember][] =>
    isMember(entry) ? [[`${prefix}${key}`, entry]] : flatten(entry, `${prefix}${key}.`),
  );

export const membersByName: ReadonlyMap<string, BridgeMember> = new Map(flatten(allMembers));

export function memberNamed(name: string): BridgeMember {
  const member = membersByName.get(name);
  if (!member) throw new Error(`The bridge has no member "${name}"`);
  return member;
}

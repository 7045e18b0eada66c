/*
 * Resolves the id of the open detail to a person and picks the page that suits its kind, or draws
 * nothing when no person is found.
 */
import { useOpenRecord } from '../../../workspace/screens/useOpenRecord';
import type { Workspace } from '../../../workspace/workspace.types';
import { findClient } from '../../book/clientBook';
import { linkedBusinesses } from '../../book/colleagues';
import { isLinkedBusiness, type Person } from '../../book/people';
import { ClientDetail } from './ClientDetail';
import { ColleagueDetail } from './ColleagueDetail';

/**
 * The client book is asked first; linked businesses are searched when it has no such id.
 */
const personOf = (workspace: Workspace, id: string): Person | undefined =>
  findClient(workspace, id) ??
  linkedBusinesses.of(workspace).businessColleagues.find((each) => each.id === id);

/** One person of the client book, or a linked business. */
export function PersonDetail() {
  const person = useOpenRecord('clientDetail', personOf);
  if (!person) return null;
  if (isLinkedBusiness(person)) return <ColleagueDetail colleague={person} />;
  // The key remounts the page for another client, so an open delete question doesn't carry over.
  return <ClientDetail key={person.id} client={person} />;
}

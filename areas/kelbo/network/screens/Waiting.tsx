/*
 * Finds out where a case waits for an answer and shows it as rows to act on. The hook loads the
 * companies and returns those with something waiting; the component gets such a list as a prop and
 * adds the person's own count from the workspace store. Pressing the own row opens the cases,
 * pressing a company switches to acting for it.
 */
import { useEffect } from 'react';
import { useStore } from 'zustand';

import type { KelboCompanyContext } from '@/contract/kelbo/acting';
import { openDestination } from '../../workspace/desk';
import { Row, Surface } from '../../workspace/screens/kit';
import { useDesk } from '../../workspace/screens/useDesk';
import { useFollowing } from '../../workspace/screens/useFollowing';

/** The companies for which something waits, while somebody acts for themselves. */
export function useWaitingCompanies(): KelboCompanyContext[] {
  // While somebody acts for a company, or cannot switch at all, nothing is loaded and the result
  // is empty.
  const { workspace, companyId } = useDesk();
  const state = useStore(workspace.store);
  const isOneself = workspace.canSwitchIn(state) && !companyId;
  // Loads as soon as the condition holds, and again after a return from a company to oneself.
  useEffect(() => {
    if (isOneself) void workspace.loadCompanies();
  }, [workspace, isOneself]);
  useFollowing(workspace.loadCompanies, isOneself);
  // Companies are absent until loaded, which counts as none waiting.
  return isOneself ? (state.companies ?? []).filter(({ waiting }) => waiting > 0) : [];
}

/**
 * Verb and noun change together: 1 gives "1 case waits", 3 gives "3 cases wait".
 */
const casesIn = (count: number) => (count === 1 ? '1 case waits' : `${count} cases wait`);

/** Whose turn it is, if it is that of the person or of their companies. */
export function Waiting({ companies }: { companies: readonly KelboCompanyContext[] }) {
  const desk = useDesk();
  const { workspace, acting, companyId } = desk;
  const waiting = useStore(workspace.store, (now) => now.waiting);
  // The own count is that of the capacity in use: "professional" when acting as one, otherwise
  // "personal". It is 0 while a company is acted for and while no counts are there.
  const own = companyId
    ? 0
    : (waiting?.[acting?.capacity === 'professional' ? 'professional' : 'personal'] ?? 0);
  if (companies.length === 0 && own === 0) return null;
  return (
    <Surface>
      {own > 0 && (
        <Row
          icon="hourglass-outline"
          tint="pending"
          title="Your turn"
          detail={`${casesIn(own)} for your answer or signature`}
          onPress={() => openDestination(desk, 'Bargains')}
        />
      )}
      {companies.map((company, index) => (
        <Row
          key={company.id}
          icon="mail-unread-outline"
          tint="pending"
          divider={index > 0 || own > 0}
          title={company.name}
          detail={`${casesIn(company.waiting)} · Act for it to answer`}
          onPress={() => workspace.select(company)}
        />
      ))}
    </Surface>
  );
}

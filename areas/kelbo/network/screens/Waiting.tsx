import { useEffect } from 'react';
import { useStore } from 'zustand';

import type { KelboCompanyContext } from '@/contract/kelbo/acting';
import { Row, Surface } from '../../workspace/screens/kit';
import { useDesk } from '../../workspace/screens/useDesk';

/** The companies for which something waits, while somebody acts for themselves. */
export function useWaitingCompanies(): KelboCompanyContext[] {
  const { workspace, companyId } = useDesk();
  const state = useStore(workspace.store);
  const isOneself = workspace.canSwitchIn(state) && !companyId;
  useEffect(() => {
    if (isOneself) void workspace.loadCompanies();
  }, [workspace, isOneself]);
  return isOneself ? (state.companies ?? []).filter(({ waiting }) => waiting > 0) : [];
}

export function Waiting({ companies }: { companies: readonly KelboCompanyContext[] }) {
  const { workspace } = useDesk();
  if (companies.length === 0) return null;
  return (
    <Surface>
      {companies.map((company, index) => (
        <Row
          key={company.id}
          icon="mail-unread-outline"
          tint="pending"
          divider={index > 0}
          title={company.name}
          detail={`${company.waiting === 1 ? '1 case waits' : `${company.waiting} cases wait`} · Act for it to answer`}
          onPress={() => workspace.select(company)}
        />
      ))}
    </Surface>
  );
}

import type { BrovikWorkspaceMode } from '@/areas/brovik/workspace/tabs';
import { createPhone } from './phone';
import type { Person } from './server';

const ends: (() => void)[] = [];

/** Happens by itself after a file's last test: open channels would keep Jest alive. */
export function closePhones(): void {
  for (const end of ends.splice(0)) end();
}

afterAll(closePhones);

/** A person's phone with the tailoring workspace open, and the modules that a test needs. */
export async function openWorkspacePhone<Modules extends object>(
  person: Person,
  mode: BrovikWorkspaceMode,
  load: () => Modules,
) {
  const { openWorkspace, supabase, more } = await createPhone(person, () => ({
    ...(require('@/areas/brovik/openWorkspace') as typeof import('@/areas/brovik/openWorkspace')),
    ...(require('@/server/client') as typeof import('@/server/client')),
    more: load(),
  }));
  const workspace = openWorkspace({ me: person.id, mode });
  ends.push(workspace.close, () => void supabase.realtime.disconnect());
  return { ...more, workspace, supabase };
}

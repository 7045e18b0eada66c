import { createPhone } from './phone';
import { runDevAction, signUpPerson } from './server';

/** The phone of a member of the staff, with the app's modules and what its console has said. */
export async function openStaffPhone<Modules>(roles: string, load: () => Modules) {
  const member = await signUpPerson(roles);
  await runDevAction('staff/setRoles', member.id, roles);
  const modules = await createPhone(member, load);
  const messages: string[] = [];
  const kept = new Map<unknown, unknown>();
  const page = {
    showMsg: (message: string) => void messages.push(message),
    keep<Value>(create: () => Value): Value {
      if (!kept.has(create)) kept.set(create, create());
      return kept.get(create) as Value;
    },
  };
  return { ...modules, ...member, page, messages };
}

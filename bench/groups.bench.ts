/*
 * Compares sending in a group of 200 with sending in a group of 3, between the same two phones.
 * The chats of both groups stay open until the measurement ends, because `leastRatio` alternates
 * between them.
 */
import { leastRatio, type Rows } from './measure';
import { openTwoPhones, type Phone } from './setup/phones';
import { rest, sending } from './setup/sending';

/** Both people's chats of a new group with so many members. */
async function openGroupChats(ann: Phone, bob: Phone, members: number) {
  // The two people count as members, so a group of 200 gets 198 others.
  const { data: uid } = await ann.client
    .rpc('found_crowded_group', { p_people: [ann.id, bob.id], p_others: members - 2 })
    .throwOnError();
  const conversation = { isGroup: true, uid };
  const from = ann.openChat({ me: ann.id, conversation });
  const to = bob.openChat({ me: bob.id, conversation });
  await new Promise<void>((resolve) => {
    // Either store may be the last to get its key, so a change in one checks both.
    const check = () => {
      if (from.store.getState().chatKeyReady && to.store.getState().chatKeyReady) resolve();
    };
    for (const chat of [from, to]) chat.store.subscribe(check);
  });
  const send = sending(ann, from, to);
  // One send goes through before the measured ones.
  await send();
  return { send, chats: [from, to] };
}

export const rows: Rows = async () => {
  const { ann, bob, close } = await openTwoPhones();
  const small = await openGroupChats(ann, bob, 3);
  const large = await openGroupChats(ann, bob, 200);
  const ratio = await leastRatio(large.send, small.send);
  for (const chat of [...small.chats, ...large.chats]) chat.close();
  await rest();
  close();
  return [
    {
      what: 'From the press on "send" to the words on another phone, in a group of 200',
      comparedWith: 'a group of 3',
      ratio,
      limit: 3,
    },
  ];
};

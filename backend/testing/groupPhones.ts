/*
 * Plays group chats between the phones of several people. Each phone has its own device key; a
 * group key is sealed once per recipient device, published under a version, and opened again with
 * the private key of the device that fetches it. `foundGroup` goes the whole way and shows the
 * order that the other helpers rely on: register, connect, invite, join, and publish last.
 */
import type { MemberDeviceKey } from '@/areas/groups/groupService';
import { createPhone } from './phone';
import { type Person, runDevAction, signUpPerson } from './server';

/** A person's phone with its own key, and the modules that a test needs. */
export async function openPhoneWith<More extends object>(
  owner: string | Person,
  loadMore: () => More,
) {
  // A name signs up a new account, while a `Person` is used as it is, so that one account can have
  // several phones.
  const person = typeof owner === 'string' ? await signUpPerson(owner) : owner;
  // Required inside the loader, because `createPhone` runs it in a module registry of its own.
  // Imported at the top, these modules would be shared by all phones.
  const { groups, crypto, more } = await createPhone(person, () => ({
    groups: require('@/areas/groups/groupService') as typeof import('@/areas/groups/groupService'),
    crypto: require('@/base/crypto') as typeof import('@/base/crypto'),
    more: loadMore(),
  }));
  const device = await crypto.ensureDeviceCryptoIdentity();
  const deviceId = await crypto.ensureOrvantaDeviceId();
  // Left to the caller, so that a test can also have a phone whose key is not registered yet.
  const register = () =>
    groups.registerDeviceCryptoKey({ ...device, deviceId, platform: 'android' });
  const seal = (key: string, recipients: MemberDeviceKey[]) =>
    recipients.map(({ id, public_encryption_key }) => {
      // Needs the recipient's public key and this phone's private one. The sender's public key
      // travels in the envelope, so the recipient adds only its own private key to open it.
      const envelope = crypto.sealGroupKey(
        key,
        public_encryption_key,
        device.publicKey,
        device.privateKey,
      );
      return {
        recipient_device_key_id: id,
        encrypted_key: envelope.encryptedKey,
        nonce: envelope.nonce,
        sender_public_key: envelope.senderPublicKey,
      };
    });
  return { ...more, ...person, groups, crypto, device, deviceId, register, seal };
}

export const openPhone = (owner: string | Person) => openPhoneWith(owner, () => ({}));

export type Phone = Awaited<ReturnType<typeof openPhone>>;

/** Publishes a key for all phones of the conversation: the given one, or a new one. */
export async function publishKey(
  phone: Phone,
  conversationId: string,
  version: number,
  key = phone.crypto.generateGroupKey(),
) {
  // Read anew on each call: a device that registers later is not among the recipients. To reach it
  // with the same key, pass the returned one as `key`.
  const recipients = await phone.groups.listGroupMemberCryptoKeys(conversationId);
  await phone.groups.publishGroupCryptoKey(conversationId, version, phone.seal(key, recipients));
  return key;
}

/** The conversation's key as decrypted by this phone, or null. */
export async function fetchKey(phone: Phone, conversationId: string, version: number) {
  const row = await phone.groups.getMyGroupCryptoEnvelope(conversationId, version, phone.deviceId);
  const envelope = phone.crypto.usableEnvelope(row);
  // A row without a usable envelope gives null here and is not opened.
  return envelope && phone.crypto.openGroupKey(envelope, phone.device.privateKey);
}

/** Only contacts can be invited. */
export async function connect(person: Person, ...others: Person[]): Promise<void> {
  for (const { id } of others) {
    // Lists that contain the person too are fine, as nobody is connected to themselves.
    if (id !== person.id) await runDevAction('people/connect', person.id, id);
  }
}

export async function inviteAll(owner: Phone, invited: Phone[], more: object = {}) {
  await connect(owner, ...invited);
  // The random token makes each call a new creation. `more` comes last, so a test can pass a
  // `creationToken` of its own to repeat one, or replace any other field.
  return owner.groups.createGroupAtomic({
    creationToken: `grp_${owner.id}_${Math.random()}`,
    groupName: 'Choir',
    purpose: 'Singing together',
    memberUserIds: invited.map(({ id }) => id),
    ...more,
  });
}

export async function invite(owner: Phone, invited: Phone, conversationId: string) {
  await connect(owner, invited);
  return owner.groups.inviteGroupMember({ conversationId, invitedUserId: invited.id });
}

export async function join(phone: Phone, conversationId: string): Promise<void> {
  // The device key has to be there before the owner lists the members' keys, or this phone gets no
  // envelope.
  await phone.register();
  const invitations = await phone.groups.listMyGroupInvitations('pending');
  const invitation = invitations.find((one) => one.conversation_id === conversationId);
  await phone.groups.respondToGroupInvitation(invitation?.invitation_id ?? '', true);
}

/** A group with its key. The first phone is the owner's. */
export async function foundGroup(owner: Phone, ...others: Phone[]): Promise<string> {
  await owner.register();
  const conversationId = await inviteAll(owner, others);
  // One after the other, and all before the key is published, since it is sealed for the devices
  // listed at that moment. A later key would go out as version 2.
  for (const phone of others) await join(phone, conversationId);
  await publishKey(owner, conversationId, 1);
  return conversationId;
}

/** The rejection of a refused call, with the server's message. */
export const refusal = (text: string) => ({ message: expect.stringContaining(text) });

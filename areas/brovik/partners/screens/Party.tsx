import { useEffect, useState } from 'react';
import { View } from 'react-native';

import { Text } from '@/ui/Text';
import { getBusinessProfile } from '../../records/people/businessProfiles';

interface PartyProps {
  title: string;
  /** Stands for a name that nobody knows. */
  role: string;
  uid: string;
  shopId: string;
  /** Also shows the business's id. */
  withId?: boolean;
}

/** One of the two businesses of a sublet, which stays the same while this shows. */
export function Party({ title, role, uid, shopId, withId = false }: PartyProps) {
  const [name, setName] = useState('');
  useEffect(() => {
    let isOpen = true;
    getBusinessProfile(uid).then(
      (profile) => isOpen && profile && setName(profile.businessName),
      (error) => console.warn('[BrovikManagerNative] business not loaded', error),
    );
    return () => {
      isOpen = false;
    };
  }, [uid]);
  return (
    <View accessible>
      <Text variant="overline" color="mutedText">
        {title}
      </Text>
      <Text variant="strong">{name || shopId || role}</Text>
      <Text variant="caption" color="mutedText">
        {[shopId, withId && uid].filter(Boolean).join(' · ')}
      </Text>
    </View>
  );
}

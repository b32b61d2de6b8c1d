/** Raised hands and temporary speakers: first what the page sends, then what it hears. */
export const HAND_RAISING_SOCKET = {
  RAISE_HAND: 'conference_raise_hand',
  LOWER_HAND: 'conference_lower_hand',
  LOWER_HAND_ALL: 'conference_lower_hand_all',
  SET_TEMP_SPEAKER: 'conference_set_temp_speaker',
  UNSET_TEMP_SPEAKER: 'conference_unset_temp_speaker',

  HAND_RAISED: 'conference_hand_raised',
  HAND_LOWERED: 'conference_hand_lowered',
  HAND_LOWERED_ALL: 'conference_hand_lowered_all',
  SET_AS_TEMP_SPEAKER: 'conference_set_as_temp_speaker',
  UNSET_AS_TEMP_SPEAKER: 'conference_unset_as_temp_speaker',
  RAISED_HANDS_COUNTER: 'raised_hands_counter',
} as const;

/** The first part of every conference's address. */
export const CONFERENCE_APPLICATION_ID = '00000000-0000-4000-8000-000000000000';

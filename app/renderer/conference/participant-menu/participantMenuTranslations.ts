/** The menu of a participant whose hand is up. The keys are the ids of its entries. */
export const participantMenuTranslations = {
  'micro-off': { ru: 'Выключить микрофон', en: 'Turn off microphone' },
  'camera-off': { ru: 'Выключить камеру', en: 'Turn off camera' },
  'share-screen-off': { ru: 'Остановить демонстрацию экрана', en: 'Stop screen sharing' },
  'participant-disconnect': { ru: 'Принудительно отключить участника', en: 'Forcibly disconnect a participant' },
  'lower-hand': { ru: 'Опустить руку', en: 'Lower hand' },
  'make-admin': { ru: 'Выдать права администратора', en: 'Give admin permissions' },
  'demoted-admin': { ru: 'Отозвать права администратора', en: 'Revoke admin permissions' },
  'make-speaker': { ru: 'Назначить статус «Докладчик»', en: 'Assign the status "Speaker"' },
  'demoted-speaker': { ru: 'Снять статус «Докладчик»', en: 'Remove the status "Speaker"' },
  'make-temp-speaker': { ru: 'Предоставить слово', en: 'Give the floor' },
  'demoted-temp-speaker': { ru: 'Запретить говорить', en: 'Forbid talking' },
  'delete-member': { ru: 'Удалить', en: 'Remove' },
} as const;

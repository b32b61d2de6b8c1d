/** Something has failed, and another try may help. */
export const alertModalTranslations = {
  'alert-title': { ru: 'Ошибка', en: 'Error' },
  'alert-description': {
    ru: 'Что-то пошло не так, повторите попытку позже',
    en: 'Something went wrong, please try again later',
  },
  'alert-close-text': { ru: 'Закрыть', en: 'Close' },
};

/*
 * Holds the texts of the password sign-in in five languages and exports them as one translation
 * module. The table itself stays private, so other code reaches the texts only through
 * passwordTexts. Labels, button texts and error messages stand side by side, and a key is the only
 * link between a text and the code that shows it.
 */
import { createI18nModule } from '../../core/i18n';

/**
 * Every entry has the same five languages: en, ru, es, pt-BR and id. A new text needs all of them
 * to keep that up. The keys share the ending "-inner-user". In 'try-again-inner-user' the {timer}
 * mark has to stay as it is in each language, because it is the place for the remaining time and
 * not a word to translate.
 */
const passwordSignInTranslations = {
  'login-inner-user': { en: 'Login', ru: 'Логин', es: 'Usuario', 'pt-BR': 'Login', id: 'Nama pengguna' },
  'password-inner-user': { en: 'Password', ru: 'Пароль', es: 'Contraseña', 'pt-BR': 'Senha', id: 'Kata sandi' },
  'organization-inner-user': {
    en: 'Organization',
    ru: 'Организация',
    es: 'Organización',
    'pt-BR': 'Organização',
    id: 'Organisasi',
  },
  'show-password-inner-user': {
    en: 'Show password',
    ru: 'Показать пароль',
    es: 'Mostrar contraseña',
    'pt-BR': 'Mostrar senha',
    id: 'Tampilkan kata sandi',
  },
  'hide-password-inner-user': {
    en: 'Hide password',
    ru: 'Скрыть пароль',
    es: 'Ocultar contraseña',
    'pt-BR': 'Ocultar senha',
    id: 'Sembunyikan kata sandi',
  },
  'sign-in-inner-user': { en: 'Sign in', ru: 'Войти', es: 'Iniciar sesión', 'pt-BR': 'Entrar', id: 'Masuk' },
  'sign-in-by-nerlo-inner-user': {
    en: 'Sign in via the corporate server',
    ru: 'Войти через корпоративный сервер',
    es: 'Entrar con el servidor corporativo',
    'pt-BR': 'Entrar pelo servidor corporativo',
    id: 'Masuk melalui server perusahaan',
  },
  'or-inner-user': { en: 'or', ru: 'или', es: 'o', 'pt-BR': 'ou', id: 'atau' },
  'try-again-inner-user': {
    en: 'Try again in {timer}',
    ru: 'Повторите попытку через {timer}',
    es: 'Reintentar en {timer}',
    'pt-BR': 'Tente novamente em {timer}',
    id: 'Coba lagi dalam {timer}',
  },
  'sign-in-invalid-data-inner-user': {
    en: 'Authorization error. Please check your credentials',
    ru: 'Ошибка авторизации. Проверьте введенные учетные данные',
    es: 'Error de autorización. Compruebe sus credenciales',
    'pt-BR': 'Erro de autorização. Verifique suas credenciais',
    id: 'Kesalahan otorisasi. Periksa kredensial Anda',
  },
  'unexpected-error-hint-inner-user': {
    en: 'An unexpected error occurred during authorization, please try again later!',
    ru: 'При авторизации произошла непредвиденная ошибка, попробуйте повторить вход позже!',
    es: 'Se produjo un error inesperado durante la autorización. Inténtelo de nuevo más tarde.',
    'pt-BR': 'Ocorreu um erro inesperado durante a autorização. Tente novamente mais tarde!',
    id: 'Terjadi kesalahan tak terduga saat otorisasi, silakan coba lagi nanti!',
  },
  'incorrect-keyboard-layout-hint-inner-user': {
    en: 'Incorrect keyboard layout is enabled',
    ru: 'Включена неверная раскладка клавиатуры',
    es: 'La distribución del teclado es incorrecta',
    'pt-BR': 'O layout do teclado está incorreto',
    id: 'Tata letak papan ketik salah',
  },
};

/**
 * Built once when the module loads, so all importers share it.
 */
export const passwordTexts = createI18nModule(passwordSignInTranslations);

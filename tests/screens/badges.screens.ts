import type { Screens } from '../support/Screens';

export default (async ({ launch, shoot }) => {
  const app = await launch();
  const rows = await app.inHost(({ container, TYPES }) => {
    const { iconStrategy, trayBadgeStyle, taskbarBadgeStyle } = container.get(TYPES.BadgeService);
    const styles = [
      trayBadgeStyle,
      taskbarBadgeStyle,
      { ...trayBadgeStyle, badgeSize: 0.4 },
      { ...trayBadgeStyle, badgeSize: 1 },
    ];
    const draw = async (text: string, style: typeof trayBadgeStyle) =>
      Buffer.from((await iconStrategy.createTrayIcon(text, style)).png).toString('base64');
    return Promise.all(styles.map((style) => Promise.all(['', '7', '42', '99+'].map((text) => draw(text, style)))));
  });

  // As a panel shows them, and at their own size.
  const cell = (png: string) => [22, 64].map((size) => `<img width="${size}" src="data:image/png;base64,${png}">`);
  const sheet = rows.map(
    (row) => `<p style="display: flex; align-items: center; gap: 20px; margin: 0; padding: 16px 24px">
    ${row.flatMap(cell).join('')}</p>`,
  );
  await app.page.setViewportSize({ width: 560, height: 420 });
  await app.page.evaluate((markup) => {
    document.body.innerHTML = markup;
  }, sheet.join(''));
  await shoot('badges', app.page, { isFixedSize: true });
}) satisfies Screens;

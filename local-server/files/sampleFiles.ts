/** One page with a line of text, which any reader opens. */
function onePagePdf(line: string): string {
  // The line lands unescaped in a PDF string, so it must hold no backslash or unbalanced
  // parenthesis. It must also be ASCII, because lengths and offsets below count characters where
  // PDF counts bytes.
  const text = `BT /F1 24 Tf 72 760 Td (${line}) Tj ET`;
  const objects = [
    '<< /Type /Catalog /Pages 2 0 R >>',
    '<< /Type /Pages /Kids [3 0 R] /Count 1 >>',
    '<< /Type /Page /Parent 2 0 R /MediaBox [0 0 595 842] /Contents 4 0 R /Resources << /Font << /F1 5 0 R >> >> >>',
    `<< /Length ${text.length} >>\nstream\n${text}\nendstream`,
    '<< /Type /Font /Subtype /Type1 /BaseFont /Helvetica >>',
  ];
  let file = '%PDF-1.4\n';
  // Entry 0 is the head of the free list. Each entry must be exactly 20 bytes, hence the space
  // before the line break.
  let places = '0000000000 65535 f \n';
  for (const [index, object] of objects.entries()) {
    // Noted before the object is appended, so the offset is that of its first byte: the header has
    // 9 characters, and object 1 gets 0000000009.
    places += `${String(file.length).padStart(10, '0')} 00000 n \n`;
    file += `${index + 1} 0 obj\n${object}\nendobj\n`;
  }
  // Five objects and the free entry 0 make 6.
  const count = objects.length + 1;
  return `${file}xref\n0 ${count}\n${places}trailer\n<< /Size ${count} /Root 1 0 R >>\nstartxref\n${file.length}\n%%EOF\n`;
}

export const sampleFiles = [
  { name: 'webdav/files/report', contentType: 'application/pdf', content: onePagePdf('Quarterly report') },
  {
    name: 'webdav/files/agenda',
    contentType: 'text/plain; charset=utf-8',
    content: 'Weekly sync\n\n1. The autumn release\n2. Holidays\n3. Anything else\n',
  },
  {
    name: 'webdav/files/budget',
    contentType: 'text/csv; charset=utf-8',
    content: 'Item,Planned,Spent\nServers,12000,11400\nTravel,4000,4650\nTraining,2500,900\n',
  },
];

/*
 * Fetches the files one after another and passes their bytes through a zip stream straight to a
 * file the user picks. Each chunk of the archive joins one chain of writes, and reading waits for
 * that chain, so whole files need not be held in memory.
 */
import { Zip, ZipPassThrough } from 'fflate';
import { log } from '../../core/logging';
import { addressOnServer } from '../../records/messages';

interface ArchivedFile {
  fileUrl: string;
  fileOriginalName: string;
}

declare function showSaveFilePicker(options: { suggestedName: string }): Promise<FileSystemFileHandle>;

async function addFile(zip: Zip, { fileUrl, fileOriginalName }: ArchivedFile, flush: () => Promise<void>) {
  const response = await fetch(addressOnServer(fileUrl));
  // Both checks come before zip.add, so a file that fails here leaves no entry behind.
  if (!response.ok) throw new Error('Failed to fetch file');
  if (!response.body) throw new Error('Response has no body');
  // Other people name these files: none may unpack into another folder.
  const entry = new ZipPassThrough(fileOriginalName.replace(/[/\\]/g, '_'));
  const reader = response.body.getReader();
  zip.add(entry);
  try {
    for (let read = await reader.read(); !read.done; read = await reader.read()) {
      entry.push(read.value);
      await flush();
    }
  } finally {
    // The entry has to be ended even when a read fails, because fflate holds back the output of
    // later entries until this one is finished.
    entry.push(new Uint8Array(), true);
  }
}

/** Streams the files into one uncompressed archive, named after the first. One that cannot be had is left out. */
export async function downloadFilesAsArchive(files: ArchivedFile[]): Promise<void> {
  try {
    const handle = await showSaveFilePicker({ suggestedName: `${files[0]?.fileOriginalName}.zip` });
    const saver = await handle.createWritable();
    let written = Promise.resolve();
    const zip = new Zip((error, chunk) => {
      // Chaining keeps the chunks in order, and an error from the zip makes the whole chain
      // reject.
      written = written.then(() => (error ? Promise.reject(error) : saver.write(chunk as Uint8Array<ArrayBuffer>)));
    });
    for (const file of files) {
      await addFile(zip, file, () => written).catch((error) => log.error('Error processing file: ', String(error)));
      // The catch above also takes in a failed write; awaiting the chain again rethrows it and
      // stops the loop.
      await written;
    }
    // Ending the zip emits its closing directory through the same callback, hence one more wait
    // before close.
    zip.end();
    await written;
    await saver.close();
  } catch (reason) {
    log.error('File download canceled: ', String(reason));
  }
}

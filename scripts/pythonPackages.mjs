// Builds `resources/python/`: the Python runtime of computer algebra, with SymPy and what it needs.
// No npm package has SymPy, so it comes from Python's index, from where the runtime has its packages,
// or from Debian.
import { spawnSync } from "node:child_process";
import { createHash } from "node:crypto";
import {
  copyFileSync,
  existsSync,
  mkdirSync,
  readFileSync,
  renameSync,
  rmSync,
  writeFileSync,
} from "node:fs";
import { join } from "node:path";
import { fileURLToPath } from "node:url";
import { createDownloadFolder, isDebian, unpackDebianPackage } from "./debianPackage.mjs";

const projectFolder = join(import.meta.dirname, "..");
const runtimeFolder = join(projectFolder, "node_modules/pyodide");
const target = join(projectFolder, "resources/python");
const runtimeFiles = ["pyodide.mjs", "pyodide.asm.mjs", "pyodide.asm.wasm", "python_stdlib.zip"];

/** Whatever an index answers, only these files are taken. */
const wheels = `\
sympy==1.14.0 --hash=sha256:e091cc3e99d2141a0ba2847328f5479b05d94a6635cb96148ccb3f34671bd8f5
mpmath==1.4.1 --hash=sha256:dc4f0ea2304480d4a9a48a94c1020571558ade522b44a6912efac63a586e140f
`;
const debianModules = "usr/lib/python3/dist-packages";

/** Gives whether computer algebra can run. */
export async function buildPythonPackages() {
  const version = createHash("sha256")
    .update(readFileSync(fileURLToPath(import.meta.url)))
    .update(readFileSync(join(runtimeFolder, "package.json")))
    .digest("hex");
  const stamp = join(target, "version.txt");
  if (existsSync(stamp) && readFileSync(stamp, "utf8") === version) return true;
  mkdirSync(target, { recursive: true });
  const download = createDownloadFolder(target);
  try {
    console.log("Fetching SymPy for computer algebra (7 MB) …");
    const isFetched =
      fetchWheels(download) ||
      (await fetchRuntimePackages(download)) ||
      fetchDebianPackages(download);
    if (!isFetched) {
      console.log(
        "SymPy can't be had now, so computer algebra won't run. It needs a network; the next start " +
          "tries again.",
      );
      return false;
    }
    const archive = await packPackages(download);
    for (const file of runtimeFiles) copyFileSync(join(runtimeFolder, file), join(target, file));
    write("sympy.zip", archive);
    write("pyodide-lock.json", JSON.stringify(lockFileFor("sympy.zip", archive)));
    // Last, so that an interrupted build is made again.
    write("version.txt", version);
    return true;
  } finally {
    rmSync(download, { recursive: true, force: true });
  }
}

/** In one step, since a window may be reading it.
 * @param {string} file @param {string | Uint8Array} content */
function write(file, content) {
  writeFileSync(join(target, `${file}.new`), content);
  renameSync(join(target, `${file}.new`), join(target, file));
}

/** @param {string} folder */
function fetchWheels(folder) {
  const list = join(folder, "wheels.txt");
  writeFileSync(list, wheels);
  const download = [
    "-m",
    "pip",
    "download",
    "--quiet",
    "--require-hashes",
    "-r",
    list,
    "-d",
    folder,
  ];
  // For the embedded Python, whatever this machine's own one is.
  const kind = ["--no-deps", "--only-binary=:all:", "--python-version=3.14", "--platform=any"];
  // Without Apple's developer tools a Mac's Python is a program that offers to install them.
  const isStub = process.platform === "darwin" && spawnSync("xcode-select", ["-p"]).status !== 0;
  const pythons = isStub ? [] : ["python3", "python", "py"];
  return pythons.some(
    (python) =>
      spawnSync(python, [...download, ...kind, "--implementation=py", "--abi=none"], {
        stdio: "ignore",
      }).status === 0,
  );
}

/** Needs no Python. The runtime's loader trusts what it gets, so the files are compared with its list.
 * @param {string} folder */
async function fetchRuntimePackages(folder) {
  const { loadPyodide } = await import("pyodide");
  const runtime = await loadPyodide({ packageCacheDir: folder });
  const silently = { messageCallback() {}, errorCallback() {} };
  await runtime.loadPackage("sympy", silently).catch(() => {});
  const { packages } = readRuntimeList();
  const files = ["sympy", "mpmath"].map((name) => packages[name]);
  const isWhole = files.every(({ file_name, sha256 }) => {
    const path = join(folder, file_name);
    return existsSync(path) && hashOf(readFileSync(path)) === sha256;
  });
  if (!isWhole) for (const { file_name } of files) rmSync(join(folder, file_name), { force: true });
  return isWhole;
}

/** @param {string} folder */
function fetchDebianPackages(folder) {
  if (!isDebian()) return false;
  return ["sympy", "mpmath"].every((name) => {
    unpackDebianPackage(`python3-${name}`, folder, [`./${debianModules}`]);
    return existsSync(join(folder, debianModules, name));
  });
}

// Compiled modules are read in 0.4 s where their sources take 3.4 s. Only the runtime itself can
// compile for its version of Python.
const packing = `
import compileall, glob, os, py_compile, shutil

for wheel in glob.glob("/download/*.whl"):
    shutil.unpack_archive(wheel, "/packages", "zip")
if os.path.isdir("/download/usr"):
    shutil.copytree("/download/usr/lib/python3/dist-packages", "/packages")
for folder, names, files in os.walk("/packages"):
    for name in [name for name in names if name in ("tests", "benchmarks")]:
        shutil.rmtree(os.path.join(folder, name))
        names.remove(name)
compileall.compile_dir(
    "/packages", quiet=2, invalidation_mode=py_compile.PycInvalidationMode.UNCHECKED_HASH
)
shutil.make_archive("/packed", "zip", "/packages")
`;

/** @param {string} download @returns {Promise<Uint8Array>} */
async function packPackages(download) {
  const { loadPyodide } = await import("pyodide");
  const runtime = await loadPyodide({ stderr: () => {} });
  runtime.mountNodeFS("/download", download);
  runtime.runPython(packing);
  return runtime.FS.readFile("/packed.zip");
}

/** What the runtime's package loader knows: this one package.
 * @param {string} file @param {Uint8Array} archive */
function lockFileFor(file, archive) {
  const { info } = readRuntimeList();
  const sympy = {
    name: "sympy",
    version: "1",
    file_name: file,
    sha256: hashOf(archive),
    install_dir: "site",
    package_type: "package",
    imports: ["sympy", "mpmath"],
    depends: [],
  };
  return { info, packages: { sympy } };
}

function readRuntimeList() {
  return JSON.parse(readFileSync(join(runtimeFolder, "pyodide-lock.json"), "utf8"));
}

/** @param {Uint8Array} data */
const hashOf = (data) => createHash("sha256").update(data).digest("hex");
